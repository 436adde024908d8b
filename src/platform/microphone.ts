import { Injectable } from '@angular/core';
import { Recording } from './recording';

/** Records sound, one recording at a time. */
@Injectable({ providedIn: 'root' })
export class Microphone {
  private recording?: Recording;

  /** Settles when it records; fails when there is no microphone or the user keeps it to themselves. */
  async start(): Promise<void> {
    await this.stop();
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
    this.recording = new Recording(stream, ['audio/mp4', 'audio/webm']);
  }

  async stop(): Promise<Blob | undefined> {
    const { recording } = this;
    this.recording = undefined;
    return recording?.stop();
  }
}
