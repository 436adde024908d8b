import { Component, inject, OnDestroy } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { Attachment } from '../../../providers/attachment';
import { EamServer, MOBILE } from '../../../providers/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import { Stopwatch } from '../stopwatch';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalAudioPlayPage: Opening<Attachment>;
  }
}

/** Fetches a voice note and plays it. */
@Component({
  selector: 'page-modal-audio-play',
  imports: [SCREEN_PARTS],
  templateUrl: './modal-audio-play.page.html',
  styleUrl: '../sound-box.css',
})
export class ModalAudioPlayPage implements OnDestroy {
  private readonly server = inject(EamServer);
  private readonly current_att = pageParams<'ModalAudioPlayPage'>();

  private readonly loading = new Action();
  readonly counter = new Stopwatch();
  player?: HTMLAudioElement;
  is_playing = false;
  private isClosed = false;

  constructor() {
    void this.load();
  }

  async playAttachment(): Promise<void> {
    if (!this.player || this.is_playing) return;
    this.player.currentTime = 0;
    this.is_playing = true;
    this.counter.start();
    await this.player.play().catch(() => this.ended());
  }

  stopAttachment(): void {
    this.player?.pause();
    this.is_playing = false;
    this.counter.reset();
  }

  ngOnDestroy(): void {
    this.isClosed = true;
    this.stopAttachment();
    if (this.player) URL.revokeObjectURL(this.player.src);
  }

  private async load(): Promise<void> {
    const path = `${MOBILE}/files/attachments/${this.current_att.id}`;
    const sound = await this.loading.run(() => this.server.file(path), 'UPLOADING');
    if (!sound || this.isClosed) return;
    this.player = new Audio(URL.createObjectURL(sound));
    this.player.onended = () => this.ended();
    await this.playAttachment();
  }

  private ended(): void {
    this.is_playing = false;
    this.counter.stop();
  }
}
