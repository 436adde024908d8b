import { AfterViewInit, Component, ElementRef, inject, viewChild } from '@angular/core';
import { PageName } from './pages';
import { PageStack } from './page-stack';

/** What a modal holds: a stack of its own, so that its screens can open others above them. */
@Component({
  selector: 'page-modal',
  imports: [PageStack],
  template: '<page-stack kind="modal" [first]="name" [params]="params" />',
})
export class PageModal implements AfterViewInit {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly stack = viewChild.required(PageStack);

  /** Both are set by the modal when it makes this component. */
  name!: PageName;
  params!: object;

  /** The first heading tells a screen reader what has opened. The framework takes a name only before it is known. */
  async ngAfterViewInit(): Promise<void> {
    await this.stack().open();
    const heading = this.element.querySelector('h2, ion-title')?.textContent;
    const dialog = this.element.closest('ion-modal')?.shadowRoot?.querySelector('[role=dialog]');
    if (heading) dialog?.setAttribute('aria-label', heading.trim());
  }
}
