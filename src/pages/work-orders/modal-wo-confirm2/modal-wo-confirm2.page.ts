import { ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeader } from '../../../components/page-header/page-header';
import { Navigation } from '../../../providers/navigation/navigation';

/** Asks once how far the work of several work orders was done, and for a feedback. */
@Component({
  selector: 'page-modal-wo-confirm2',
  imports: [
    FormsModule,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonItem,
    IonList,
    IonRadio,
    IonRadioGroup,
    IonTextarea,
    PageHeader,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.Eager,
  templateUrl: './modal-wo-confirm2.page.html',
  styleUrl: './modal-wo-confirm2.page.css',
})
export class ModalWoConfirm2Page {
  private readonly navigation = inject(Navigation);
  private readonly feedback = viewChild.required(IonTextarea);

  readonly levels = [
    { value: '3', icon: 'happy', color: '#32db64', label: 'WORK_ORDER_FULLY_EXECUTED' },
    { value: '2', icon: 'neutral', color: '#ffc107', label: 'WORK_ORDER_PARTIALLY_EXECUTED' },
    { value: '1', icon: 'sad', color: '#f53d3d', label: 'WORK_ORDER_NOT_EXECUTED' },
  ];
  wo_confirmation = '';
  wo_feedback?: string;

  /** Once the level is chosen, the feedback is what is left to say. */
  focusFeedback(): void {
    if (!this.wo_feedback) setTimeout(() => void this.feedback().setFocus(), 150);
  }

  confirmWO(): void {
    const { wo_confirmation, wo_feedback } = this;
    void this.navigation.closePage(this, { wo_confirmation, wo_feedback });
  }
}
