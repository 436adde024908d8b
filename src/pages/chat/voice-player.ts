/** Plays one voice message at a time. */
export class VoicePlayer {
  /** What is playing, or on its way. */
  current?: object;
  private sound?: HTMLAudioElement;

  /** Plays it from its beginning, or stops it when it plays. */
  async toggle(message: object, load: () => Promise<Blob>): Promise<void> {
    const isOn = this.current === message;
    this.stop();
    if (isOn) return;
    this.current = message;
    try {
      const file = await load();
      if (this.current !== message) return;
      this.sound = new Audio(URL.createObjectURL(file));
      this.sound.onended = () => this.stop();
      await this.sound.play();
    } catch (failure) {
      if (this.current !== message) return;
      this.stop();
      throw failure;
    }
  }

  stop(): void {
    this.current = undefined;
    if (!this.sound) return;
    this.sound.pause();
    URL.revokeObjectURL(this.sound.src);
    this.sound = undefined;
  }
}
