import { inject } from '@angular/core';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import { SentOnce } from '../../../providers/server/sent-once';
import { CalibrationRecord, CalibrationBundle } from '../calibration';
import type { LoadedRecord } from '../../../components/load-state/loaded-record';

const VALUES = ['record_value_applied', 'record_value_read', 'record_range_min', 'record_range_max'] as const;

/** Enters, changes and deletes the measurements of a calibration: each is on the server at once. */
export class Measurements {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);

  private readonly editing = new Action();
  /** What the server hasn't taken stands in the form when it is opened again, by the measurement's id. */
  private readonly unsaved = new Map<CalibrationRecord['record_id'], Draft<CalibrationRecord>>();
  /** For the new one that is being entered. */
  private adding = this.newAdding();

  constructor(
    private readonly calibration: LoadedRecord<CalibrationBundle>,
    private readonly path: string,
  ) {}

  get hasUnsaved(): boolean {
    return this.unsaved.size > 0;
  }

  /** One is being entered or is on its way. */
  get isBusy(): boolean {
    return this.editing.busy;
  }

  async add(): Promise<void> {
    const blank = Object.fromEntries(VALUES.map((value) => [value, null]));
    await this.editing.run(async () => {
      await this.beginNew();
      await this.edit({ record_id: null, ...blank } as CalibrationRecord);
    });
  }

  /** The last one may still be on its way: this is what the server has made of it. */
  async change({ record_id }: CalibrationRecord): Promise<void> {
    const isEntered = this.unsaved.has(record_id) && !this.isBusy;
    const known = isEntered ? this.calibration.value : await this.calibration.latest();
    const record = known?.details.find((other) => other.record_id === record_id);
    if (!record) return;
    const { calibration_id } = known!.item;
    await this.editing.run(() => this.edit({ ...record, calibration_id }));
  }

  /** Tells whether the server has them all. */
  async sendUnsaved(): Promise<boolean> {
    const send = async () => {
      for (const detail of [...this.unsaved.values()]) await this.save(detail);
      return true;
    };
    return !this.hasUnsaved || (await this.editing.run(send)) === true;
  }

  async delete({ record_id }: CalibrationRecord): Promise<void> {
    const isDeleted = await this.calibration.change({
      send: () => this.server.delete(`${this.path}/${record_id}`),
      about: ({ details }) => details.find((record) => record.record_id === record_id),
      deletes: true,
    });
    if (isDeleted) this.unsaved.delete(record_id);
  }

  private async edit(record: CalibrationRecord): Promise<void> {
    const { record_id } = record;
    const { calibration_unit } = this.calibration.value!.item;
    if (!this.navigation.mayGoOnFrom(this.page)) return;
    const detail = this.unsaved.get(record_id) ?? new Draft({ ...record, calibration_unit });
    const isEntered = await this.navigation.openModal('EngCalibrationsDetailsPage', { detail });
    if (!isEntered) return void this.unsaved.delete(record_id);
    this.unsaved.set(record_id, detail);
    await this.save(detail);
  }

  private async save(detail: Draft<CalibrationRecord>): Promise<void> {
    const { record_id } = detail.value;
    await this.calibration.announce(record_id === null ? this.create(detail.value) : this.update(detail));
    this.unsaved.delete(record_id);
    void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    void this.calibration.load();
  }

  private async create(record: CalibrationRecord): Promise<void> {
    const post = () => this.server.post(this.path, record);
    await this.adding.send(record, post, ({ record_id }) => this.put({ ...record, record_id }));
  }

  private async update(detail: Draft<CalibrationRecord>): Promise<void> {
    const before = detail.toJSON();
    const isIt = ({ record_id }: CalibrationRecord) => record_id === before.record_id;
    const read = async () => (await this.calibration.look()).details.find(isIt) ?? before;
    await detail.store(read, (changed) => this.put(changed));
  }

  /** Only what may still be missing on the server is offered again, and corrected. */
  private async beginNew(): Promise<void> {
    const isWaiting = this.unsaved.has(null) && !(await this.adding.hasArrived().catch(() => false));
    if (isWaiting) return;
    this.unsaved.delete(null);
    this.adding = this.newAdding();
  }

  private newAdding(): SentOnce<CalibrationRecord, CalibrationRecord> {
    const list = async () => (await this.calibration.look()).details;
    return new SentOnce('record_id', list, (added, sent) => added.find((other) => isSame(other, sent)));
  }

  private async put(record: CalibrationRecord): Promise<void> {
    await this.server.put(`${this.path}/${record.record_id}`, record);
  }
}

function isSame(one: CalibrationRecord, other: CalibrationRecord): boolean {
  return VALUES.every((value) => Number(one[value]) === Number(other[value]));
}
