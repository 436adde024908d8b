import { Injectable } from '@angular/core';

/** What has to stop when a session ends, by logout or because the server says so. Services enter what they run. */
@Injectable({ providedIn: 'root' })
export class SessionEnd {
  private readonly steps = new Set<() => void>();

  add(step: () => void): void {
    this.steps.add(step);
  }

  run(): void {
    for (const step of this.steps) step();
  }
}
