import { Component, inject, viewChild } from '@angular/core';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import type { PermitQuestion, PermitAnswer } from '../permit';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoPermitsTextPage: Opening<PermitQuestion, PermitAnswer>;
  }
}

/** Answers a check of a permit in the user's own words. */
@Component({
  selector: 'page-wo-permits-text',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="WORK_PERMIT" />
    <ion-content>
      <ion-list class="block">
        <ion-item>
          <ion-label>
            <h2>{{ line.line_name }}</h2>
          </ion-label>
        </ion-item>
        <ion-item>
          <ion-textarea autoGrow [rows]="3" [attr.aria-label]="line.line_name" [(ngModel)]="line_result" />
        </ion-item>
      </ion-list>
    </ion-content>
    <form-footer (save)="save()" />
  `,
})
export class WoPermitsTextPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly input = viewChild.required(IonTextarea);
  readonly line = pageParams<'WoPermitsTextPage'>();

  /** None for a check that was never answered, until something is typed. */
  line_result = this.line.line_result;

  ionViewDidEnter(): void {
    void this.input().setFocus();
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, (this.line_result ?? '') !== (this.line.line_result ?? ''));
  }

  save(): void {
    void this.navigation.closePage<'WoPermitsTextPage'>(this, this.line_result ?? undefined);
  }
}
