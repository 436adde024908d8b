import { Component, inject, OnDestroy } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Attachment } from '../../../providers/records/attachment';
import { EamServer, MOBILE } from '../../../providers/server/eam-server';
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

  readonly record = new LoadedRecord(async () => {
    const sound = await this.server.file(`${MOBILE}/files/attachments/${this.current_att.id}`);
    const player = new Audio(URL.createObjectURL(sound));
    player.onended = () => this.ended();
    if (!this.isClosed) void this.play(player);
    return player;
  });
  readonly counter = new Stopwatch();
  is_playing = false;
  private isClosed = false;

  constructor() {
    void this.record.load();
  }

  async playAttachment(): Promise<void> {
    if (this.record.value && !this.is_playing) await this.play(this.record.value);
  }

  stopAttachment(): void {
    this.record.value?.pause();
    this.is_playing = false;
    this.counter.reset();
  }

  ngOnDestroy(): void {
    this.isClosed = true;
    this.stopAttachment();
    if (this.record.value) URL.revokeObjectURL(this.record.value.src);
  }

  private async play(player: HTMLAudioElement): Promise<void> {
    player.currentTime = 0;
    this.is_playing = true;
    this.counter.start();
    await player.play().catch(() => this.ended());
  }

  private ended(): void {
    this.is_playing = false;
    this.counter.stop();
  }
}
