import { inject, Injectable } from '@angular/core';
import { DeviceFiles } from './device-files';

interface Copy<T> {
  turn: number;
  value: T;
}

/**
 * Records as files of the app, which no system deletes by itself. Each has two files, written in turn: when the app
 * ends while it writes one, the other is whole.
 */
@Injectable({ providedIn: 'root' })
export class LastingRecords {
  private readonly files = inject(DeviceFiles);
  private readonly turns = new Map<string, number>();

  /** Undefined when there is none. */
  async read<T>(name: string): Promise<T | undefined> {
    const copies = await Promise.all([0, 1].map((turn) => this.readCopy<T>(path(name, turn))));
    const newest = copies.reduce((one, other) => ((other?.turn ?? 0) > (one?.turn ?? 0) ? other : one));
    this.turns.set(name, Math.max(newest?.turn ?? 0, this.turns.get(name) ?? 0));
    return newest?.value;
  }

  async write(name: string, value: unknown): Promise<void> {
    if (!this.turns.has(name)) await this.read(name);
    const turn = this.turns.get(name)! + 1;
    await this.files.write(path(name, turn), new Blob([JSON.stringify({ turn, value })]));
    this.turns.set(name, turn);
  }

  private async readCopy<T>(path: string): Promise<Copy<T> | undefined> {
    if (!(await this.files.has(path))) return undefined;
    const text = await (await this.files.read(path)).text();
    try {
      return JSON.parse(text) as Copy<T>;
    } catch {
      return undefined;
    }
  }
}

const path = (name: string, turn: number) => `records/${name}.${turn % 2}.json`;
