import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonItemOption } from '@ionic/angular/ion-item-option';
import { IonItemOptions } from '@ionic/angular/ion-item-options';
import { IonItemSliding } from '@ionic/angular/ion-item-sliding';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SegmentBar } from '../../../components/segment-bar/segment-bar';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { riskList } from '../risk-list';
import { trainingPath } from '../training';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    RiskTrainingsListPage: Opening;
  }
}

interface TrainingRow {
  training_code: string;
  training_name: string;
  training_type: string;
  /** 0 or 1, maybe as text; null when there is nothing to complete. */
  training_completed: number | string | null;
  /** Of the user's part in the training. */
  training_employee_id: number;
}

/** The trainings of the user, which they mark as completed themselves. */
@Component({
  selector: 'page-risk-trainings-list',
  imports: [SCREEN_PARTS, IonBadge, IonItemOption, IonItemOptions, IonItemSliding, SegmentBar],
  templateUrl: './risk-trainings-list.page.html',
  styleUrl: './risk-trainings-list.page.css',
})
export class RiskTrainingsListPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly page = inject(OpenPage);

  readonly segments = [
    { value: '0', label: 'TRAINING_P.TO_COMPLETE' },
    { value: '1', label: 'TRAINING_P.COMPLETED' },
    { value: '', label: 'ALL' },
  ];
  /** "" for all. */
  segment_model = '';
  readonly trainings = riskList<TrainingRow>('trainings', () => ({ training_completed: this.segment_model }));
  /** Those whose mark is on its way to the server. */
  readonly marking = new Set<TrainingRow>();

  ionViewWillEnter(): void {
    if (!this.trainings.rows.length) void this.trainings.initializeList();
  }

  /** Undefined for a training that isn't there to be completed. */
  protected completed({ training_completed }: TrainingRow): boolean | undefined {
    return { 0: false, 1: true }[String(training_completed)];
  }

  getItem(training: TrainingRow): void {
    void this.navigation.push('RiskTrainingsPage', training);
  }

  async training_mark(training: TrainingRow, value: 0 | 1): Promise<void> {
    if (this.marking.has(training)) return;
    this.marking.add(training);
    try {
      const path = `${trainingPath(training.training_code)}/employees/${training.training_employee_id}`;
      const sending = this.server.patch(path, { field: 'training_completed', value }, { timeout: 10_000 });
      this.page.showWork(sending);
      await sending;
      training.training_completed = value;
      await this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
    } finally {
      this.marking.delete(training);
    }
  }
}
