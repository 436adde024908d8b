import {
  ApplicationRef,
  ComponentRef,
  createComponent,
  EnvironmentInjector,
  inject,
  Injectable,
  Injector,
  NgZone,
  Type,
} from '@angular/core';
import { dropSelection } from './drop-selection';
import { Navigation } from './navigation';
import { OpenPage } from './open-page';

const HOOKS = ['ionViewWillEnter', 'ionViewDidEnter', 'ionViewWillLeave', 'ionViewDidLeave'] as const;

/** Makes and removes the screens of a stack; each finds its `OpenPage` by injection. */
@Injectable({ providedIn: 'root' })
export class PageDelegate {
  private readonly app = inject(ApplicationRef);
  private readonly injector = inject(Injector);
  private readonly environmentInjector = inject(EnvironmentInjector);
  private readonly navigation = inject(Navigation);
  private readonly zone = inject(NgZone);
  private readonly made = new WeakMap<Element, ComponentRef<object>>();

  async attachViewToDom(
    container: Element,
    component: Type<object>,
    page: OpenPage,
    cssClasses: string[] = [],
  ): Promise<HTMLElement> {
    return this.zone.run(() => {
      const made = createComponent(component, {
        environmentInjector: this.environmentInjector,
        elementInjector: Injector.create({
          providers: [{ provide: OpenPage, useValue: page }],
          parent: this.injector,
        }),
      });
      const element = made.location.nativeElement as HTMLElement;
      const instance = made.instance as Partial<Record<(typeof HOOKS)[number], () => void>>;
      for (const hook of HOOKS) {
        element.addEventListener(hook, async (event) => {
          if (event.target !== element) return;
          // A modal's first screen has come in before the modal shows: until then nothing in it can have the focus.
          if (hook === 'ionViewDidEnter') await this.navigation.presented;
          this.zone.run(() => instance[hook]?.());
        });
      }
      const onTap = ({ target }: Event) => (page.tapped = tappedBy(target as Element));
      // Nothing of it is drawn: no tap has to be followed by a check of all screens more.
      this.zone.runOutsideAngular(() => {
        for (const tap of ['click', 'submit']) element.addEventListener(tap, onTap, { capture: true });
      });
      page.instance = made.instance;
      page.element = element;
      element.classList.add(...cssClasses);
      container.appendChild(element);
      this.app.attachView(made.hostView);
      made.changeDetectorRef.detectChanges();
      this.made.set(element, made);
      return element;
    });
  }

  async removeViewFromDom(_container: Element, element: Element): Promise<void> {
    // The back swipe has left it. Elsewhere the user may be typing again.
    if (element.contains(getSelection()?.anchorNode ?? null)) dropSelection();
    this.zone.run(() => this.made.get(element)?.destroy());
  }
}

/** The button or row that shows what the tap has started. */
function tappedBy(target: Element): Element | undefined {
  if (target.localName === 'form') {
    // The keyboard's own button stands for the form's.
    const own = target.querySelector('ion-button[type=submit]');
    return own ?? [...(target.closest('.ion-page')?.querySelectorAll('ion-footer ion-button') ?? [])].at(-1);
  }
  // What a swipe has shown is gone by then.
  const row = target.closest('ion-item-options')?.parentElement?.querySelector('ion-item');
  return row ?? target.closest('.ion-activatable') ?? undefined;
}
