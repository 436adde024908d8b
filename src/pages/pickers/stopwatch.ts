/** Counts the seconds of a recording, or of its playing. */
export class Stopwatch {
  /** Minutes and seconds. */
  timer = '00:00';
  private ticking?: ReturnType<typeof setInterval>;

  /** From zero. */
  start(): void {
    this.reset();
    const start = Date.now();
    this.ticking = setInterval(() => {
      const seconds = Math.round((Date.now() - start) / 1000);
      this.timer = [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
    }, 1000);
  }

  stop(): void {
    clearInterval(this.ticking);
  }

  reset(): void {
    this.stop();
    this.timer = '00:00';
  }
}
