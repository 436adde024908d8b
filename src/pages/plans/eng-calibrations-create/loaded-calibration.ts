import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { Draft } from '../../../providers/draft';
import type { Attachment } from '../../../providers/records/attachment';
import { Calibration, CalibrationRecord, isClosed } from '../calibration';

export interface CalibrationBundle {
  item: Calibration;
  details: CalibrationRecord[];
  attachments: Attachment[];
}

/** A calibration with its form, in which stays what is typed when the rest is read again. */
export class LoadedCalibration extends LoadedRecord<CalibrationBundle> {
  readonly form = new Draft({} as Calibration);

  protected override show(bundle: CalibrationBundle): void {
    super.show(bundle);
    // Nobody can save anything of a closed one.
    if (isClosed(bundle.item)) this.form.load(bundle.item);
    else this.form.follow(bundle.item);
  }
}
