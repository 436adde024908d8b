import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { clear, get, set } from 'idb-keyval';
import { DeviceFiles } from '../platform/device-files';
import { DeviceStorage } from './device-storage';

describe('on an iPhone', () => {
  const disk = new Map<string, Blob>();
  /** Set while the app is ended: a file that is being written is cut short. */
  let ends = false;

  /** Starts the app. */
  function start(): DeviceStorage {
    ends = false;
    TestBed.resetTestingModule();
    const write = async (path: string, file: Blob) => {
      disk.set(path, ends ? file.slice(0, file.size / 2) : file);
      if (ends) throw new Error('The app has ended');
    };
    const files = { write, read: async (path: string) => disk.get(path), has: async (path: string) => disk.has(path) };
    TestBed.configureTestingModule({ providers: [{ provide: DeviceFiles, useValue: files }] });
    return TestBed.inject(DeviceStorage);
  }

  beforeEach(() => {
    disk.clear();
    vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('ios');
  });

  it('keeps waiting work when the system clears the database', async () => {
    await set('sync_task', ['from an earlier version']);
    const storage = start();
    await storage.set('lang', 'de');
    await storage.update<string[]>('sync_task', (stored = []) => [...stored, 'new']);
    expect(await get('sync_task')).toBeUndefined();
    await clear();
    expect(await start().get('sync_task')).toEqual(['from an earlier version', 'new']);
    expect(await start().get('lang')).toBeNull();
  });

  it('has the last state but one when the app ends while it writes', async () => {
    for (let count = 1; count <= 4; count++) {
      const storage = start();
      await storage.set('sync_task', [count]);
      ends = true;
      await expect(storage.set('sync_task', ['lost'])).rejects.toThrow();
      expect(await start().get('sync_task')).toEqual([count]);
    }
    await start().remove('sync_task');
    expect(await start().get('sync_task')).toBeNull();
  });
});
