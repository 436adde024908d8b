/*
 * Starts and stops a voice recording through the attachment provider and hands the resulting file
 * name to whoever opened the page. Both steps run through one Action, and isRecording turns true
 * after the provider has started and false after it has stopped. That flag and the action's busy
 * state together decide whether the page may be left. A refused start tells the user and closes
 * the page without a name.
 */
import { Component, inject, OnDestroy } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DeviceInfo } from '../../../platform/device-info';
import { Action } from '../../../providers/action';
import { captureName } from '../../../providers/records/attachment';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { Stopwatch } from '../stopwatch';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalAudioRecordPage: Opening<{ suffix: string }, { recordName: string }>;
  }
}

/** Records one voice note and closes with its file name. */
@Component({
  selector: 'page-modal-audio-record',
  imports: [SCREEN_PARTS],
  templateUrl: './modal-audio-record.page.html',
  styleUrl: '../sound-box.css',
})
export class ModalAudioRecordPage implements OnDestroy {
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly ext = inject(DeviceInfo).isIos ? 'm4a' : 'mp3';
  private readonly suffix = pageParams<'ModalAudioRecordPage'>().suffix;

  readonly action = new Action();
  readonly counter = new Stopwatch();
  isRecording = false;

  async startRecording(): Promise<void> {
    await this.action.run(async () => {
      try {
        await this.attCtrl.startRecord({ name: `${captureName(this.suffix)}.${this.ext}` });
      } catch (error) {
        console.debug('No recording', error);
        await this.dialogCtrl.stdAlert('ALERT', 'MICROPHONE_NOT_AVAILABLE', 'CLOSE');
        await this.navigation.closePage<'ModalAudioRecordPage'>(this);
        // Leaves isRecording false, so that ngOnDestroy doesn't stop a recording that never began.
        return;
      }
      this.isRecording = true;
      this.counter.start();
    });
  }

  async stopRecording(): Promise<void> {
    this.counter.stop();
    const recordName = await this.action.run(() => this.attCtrl.stopRecord());
    // Cleared before the page closes: ngOnDestroy would otherwise call stopRecord a second time.
    this.isRecording = false;
    // An empty or missing name closes the page without a result.
    await this.navigation.closePage<'ModalAudioRecordPage'>(this, recordName ? { recordName } : undefined);
  }

  /**
   * While startRecord is still pending, isRecording is false, so the action is asked as well.
   */
  canLeave(): boolean {
    return !this.isRecording && !this.action.busy;
  }

  ngOnDestroy(): void {
    this.counter.stop();
    // The end of a session closes the box whatever it does.
    if (this.isRecording) void this.attCtrl.stopRecord();
  }
}
