import { Component, ElementRef, inject, viewChild } from '@angular/core';
import { RichText } from '../../../components/rich-text/rich-text';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import type { ChatThread } from '../../../providers/chat/chat';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    Chat2ReportPage: Opening<ChatThread>;
  }
}

/** Tells the server what is wrong with a discussion. */
@Component({
  selector: 'page-chat2-report',
  imports: [SCREEN_PARTS, RichText],
  templateUrl: './chat2-report.page.html',
})
export class Chat2ReportPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly server = inject(EamServer);
  readonly thread = pageParams<'Chat2ReportPage'>();

  /** "" as long as the editor holds nothing to read. */
  newFeedback = '';
  readonly saving = new Action();
  /** What the server has. */
  private reported = '';
  private readonly editor = viewChild<RichText, ElementRef<HTMLElement>>(RichText, { read: ElementRef });

  ionViewDidEnter(): void {
    this.editor()?.nativeElement.querySelector<HTMLElement>('[contenteditable]')?.focus();
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, Boolean(this.newFeedback) && this.newFeedback !== this.reported);
  }

  async report(): Promise<void> {
    if (!this.newFeedback) {
      await this.dialogCtrl.stdAlert('ALERT', 'SORRY_NO_REASON', 'CLOSE');
      return;
    }
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL'))) return;
    const body = { thread_id: this.thread.id, report_reason: this.newFeedback };
    const path = `${API}/collaboration/reports/`;
    if (!(await this.saving.run(() => this.server.post(path, body, { timeout: 20_000 })))) return;
    this.reported = body.report_reason;
    void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    if (this.newFeedback === this.reported) await this.navigation.closePage(this);
  }
}
