import { afterNextRender, Component, ElementRef, inject, input, output, viewChild } from '@angular/core';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';

/** The search field under the header of a list; what is put into it stands at its end. */
@Component({
  selector: 'search-bar',
  imports: [IonSearchbar, IonToolbar, TranslatePipe],
  template: `
    <ion-toolbar>
      <ion-searchbar
        #bar
        [debounce]="500"
        [placeholder]="'SEARCH' | translate"
        [value]="value()"
        (input)="typed.emit(bar.value ?? '')"
        (ionClear)="typed.emit('')"
        (ionInput)="searched.emit($event.detail.value ?? '')"
      />
      <ng-content />
    </ion-toolbar>
  `,
  styles: `
    :host {
      display: contents;
    }

    ion-toolbar {
      --background: var(--ion-toolbar-background);
      --min-height: 48px;
      padding: 0 4px 2px;
    }

    ion-searchbar {
      --background: var(--ion-background-color);
      --color: var(--ion-text-color);
      --icon-color: var(--ion-color-medium);
      --clear-button-color: var(--ion-color-medium);
      --box-shadow: none;
      --border-radius: 10px;
      padding-block: 0;
    }
  `,
})
export class SearchBar {
  readonly value = input('');
  /** Each keystroke, for what shows the text itself. */
  readonly typed = output<string>();
  /** Once the typing pauses. */
  readonly searched = output<string>();

  private readonly translate = inject(TranslateService);
  private readonly searchbar = viewChild.required(IonSearchbar, { read: ElementRef<HTMLIonSearchbarElement> });

  constructor() {
    afterNextRender(() => void this.nameParts());
  }

  /** The framework names the field and its button in English only. */
  private async nameParts(): Promise<void> {
    const searchbar = this.searchbar().nativeElement;
    const field = await searchbar.getInputElement();
    field.setAttribute('aria-label', this.translate.instant('SEARCH'));
    searchbar.querySelector('.searchbar-clear-button')?.setAttribute('aria-label', this.translate.instant('CLEAR'));
  }
}
