import { booleanAttribute, Component, inject, input } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SwipeRow } from '../../../components/swipe-row/swipe-row';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer, Written } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { LOOKUP, SentOnce } from '../../../providers/server/sent-once';
import { Calibration, CalibrationRecord, CALIBRATIONS } from '../calibration';

const VALUES = ['record_value_applied', 'record_value_read', 'record_range_min', 'record_range_max'] as const;

/** The measurements of a calibration. Each change is on the server at once, and in the very list given. */
@Component({
  selector: 'calibration-records',
  imports: [SCREEN_PARTS, SwipeRow],
  template: `
    @if (details().length) {
      @let unit = calibration().calibration_unit;
      <ion-list class="block">
        <ion-list-header>{{ 'DETAILS' | translate }}</ion-list-header>
        @for (record of details(); track record.record_id) {
          <swipe-row [disabled]="locked()" (delete)="deleteDetails(record)">
            <ion-item [button]="!locked()" [detail]="false" (click)="editDetails(record)">
              <ion-label>
                <p>
                  {{ 'CALIBRATION_P.VALUE_APPLIED' | translate }}:
                  <b>{{ record.record_value_applied | figure }} {{ unit }}</b>
                </p>
                <p>
                  {{ 'CALIBRATION_P.VALUE_READ' | translate }}:
                  <b>{{ record.record_value_read | figure }} {{ unit }}</b>
                </p>
              </ion-label>
              <span slot="end" class="value"
                >[{{ record.record_range_min | figure }} - {{ record.record_range_max | figure }}]</span
              >
            </ion-item>
          </swipe-row>
        }
      </ion-list>
    }
  `,
})
export class CalibrationRecords {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);

  readonly calibration = input.required<Calibration>();
  readonly details = input.required<CalibrationRecord[]>();
  readonly locked = input(false, { transform: booleanAttribute });

  private readonly editing = new Action();
  /** What the server hasn't taken stands in the form when it is opened again, by the record's id. */
  private readonly unsaved = new Map<number | null, CalibrationRecord>();
  private readonly adding = new SentOnce((record: CalibrationRecord) => this.findStored(record));

  async addDetails(): Promise<void> {
    await this.edit(null, {}, async (record) => {
      const post = async () => {
        const { data } = await this.server.post<Data<Written>>(this.path, record);
        this.details().push({ ...record, record_id: data.id ?? null });
      };
      await this.adding.send(record, post, (found) => this.change(found, record));
    });
  }

  async editDetails(record: CalibrationRecord): Promise<void> {
    if (this.locked()) return;
    await this.edit(record.record_id, record, (edited) => this.change(record, edited));
  }

  /** Several may be under way. */
  async deleteDetails({ record_id }: CalibrationRecord): Promise<void> {
    try {
      const { data } = await this.server.delete<Data<Written>>(`${this.path}/${record_id}`);
      const at = this.details().findIndex((record) => record.record_id === record_id);
      if (Number(data.rowCount) !== 0 && at >= 0) this.details().splice(at, 1);
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
    }
  }

  private async change(record: CalibrationRecord, edited: CalibrationRecord): Promise<void> {
    await this.server.put(`${this.path}/${record.record_id}`, { ...edited, record_id: record.record_id });
    for (const value of VALUES) record[value] = edited[value];
  }

  private get path(): string {
    return `${CALIBRATIONS}/${this.calibration().calibration_id}/records`;
  }

  private async edit(
    id: number | null,
    record: Partial<CalibrationRecord>,
    store: (record: CalibrationRecord) => Promise<void>,
  ): Promise<void> {
    await this.editing.run(async () => {
      const { calibration_unit } = this.calibration();
      const params = { ...record, ...this.unsaved.get(id), calibration_unit };
      const edited = await this.navigation.openModal('EngCalibrationsDetailsPage', params);
      if (!edited) return;
      this.unsaved.set(id, edited);
      await store(edited);
      this.unsaved.delete(id);
      void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    });
  }

  /** Takes up the record with these values that the server has, and the screen doesn't know yet. */
  private async findStored(sent: CalibrationRecord): Promise<CalibrationRecord | undefined> {
    type Reply = Data<{ details: CalibrationRecord[] }>;
    const path = `${CALIBRATIONS}/${this.calibration().calibration_id}`;
    const { data } = await this.server.get<Reply>(path, LOOKUP);
    const stored = data.details.find(
      (record) => isSame(record, sent) && !this.details().some(({ record_id }) => record_id === record.record_id),
    );
    if (stored) this.details().push(stored);
    return stored;
  }
}

function isSame(one: CalibrationRecord, other: CalibrationRecord): boolean {
  return VALUES.every((value) => Number(one[value]) === Number(other[value]));
}
