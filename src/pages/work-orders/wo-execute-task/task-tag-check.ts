import { Component, inject, input, OnDestroy, output } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { WoTask } from '../../../providers/records/work-order-task';
import { ScanCheck, RFID_TAG } from '../tasks/scan-check';

/** Stands in the place of a task's form until the asset's tag was read. */
@Component({
  selector: 'task-tag-check',
  imports: [SCREEN_PARTS],
  template: `
    <ion-button expand="block" size="large" [color]="reading ? 'danger' : 'primary'" (click)="scanTag()">
      @if (reading) {
        <ion-spinner slot="start" name="crescent" />
        {{ (tag() === RFID_TAG ? 'SCANNING_RFID_TAG' : 'SCANNING_NFC_TAG') | translate }}
      } @else {
        <ion-icon slot="start" [name]="tag() === RFID_TAG ? 'radio' : 'wifi'" aria-hidden="true" />
        {{ (tag() === RFID_TAG ? 'CLICK_TO_SCAN_RFID_TAG' : 'CLICK_TO_SCAN_NFC_TAG') | translate }}
      }
    </ion-button>
  `,
  styles: `
    ion-button {
      margin: 24px var(--gap);
      min-height: 96px;
    }
  `,
})
export class TaskTagCheck implements OnDestroy {
  private readonly scanCheck = inject(ScanCheck);

  readonly task = input.required<WoTask>();
  readonly tag = input.required<number>();
  readonly matched = output();

  protected readonly RFID_TAG = RFID_TAG;
  protected reading?: AbortController;

  /** A second tap ends the reading. */
  async scanTag(): Promise<void> {
    if (this.reading) return this.reading.abort();
    const reading = (this.reading = new AbortController());
    const isRight = await this.scanCheck.readTag(this.task(), reading.signal);
    this.reading = undefined;
    if (isRight && !reading.signal.aborted) this.matched.emit();
  }

  ngOnDestroy(): void {
    this.reading?.abort();
  }
}
