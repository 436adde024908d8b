/** A record in a form, compared with what the server last had of it. */
export class Draft<Record extends object> {
  private saved: string;

  constructor(public value: Record) {
    this.saved = JSON.stringify(value);
  }

  get changed(): boolean {
    return JSON.stringify(this.value) !== this.saved;
  }

  /** Puts another record into the form, unchanged. */
  load(value: Record): void {
    this.value = value;
    this.saved = JSON.stringify(value);
  }

  /**
   * Marks as saved what stands in the form now. Call the result once the server has taken it, with what the server
   * itself has set, such as a new code: what was typed in the meantime stays a change.
   */
  saving(): (given?: Partial<Record>) => void {
    const sent = JSON.stringify(this.value);
    return (given = {}) => {
      this.saved = JSON.stringify({ ...(JSON.parse(sent) as Record), ...given });
      Object.assign(this.value, given);
    };
  }
}
