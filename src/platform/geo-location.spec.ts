/*
 * Plays the plugin with a map of open watches, so that the test can fail one at will and read from
 * the keys which is open after each stretch of fake time.
 */
import { TestBed } from '@angular/core/testing';
import type { GeolocationPlugin, WatchPositionCallback } from '@capacitor/geolocation';
import { GeoLocation } from './geo-location';

it('watches anew after a failure that ends the watch, until nobody looks any more', async () => {
  vi.useFakeTimers();
  const running = new Map<string, WatchPositionCallback>();
  let begun = 0;
  const Geolocation = {
    watchPosition: async (_options, tell) => {
      const id = `watch ${++begun}`;
      running.set(id, tell);
      return id;
    },
    clearWatch: async ({ id }) => void running.delete(id),
  } as Partial<GeolocationPlugin>;
  const location = TestBed.inject(GeoLocation);
  vi.spyOn(location as unknown as { plugin(): Promise<object> }, 'plugin').mockResolvedValue({ Geolocation });
  const fail = (code: string) => [...running.values()][0](null, { code });

  const stop = location.watch(() => undefined);
  await vi.advanceTimersByTimeAsync(0);
  fail('OS-PLUG-GLOC-0002');
  // The failed watch is cleared at once but the next waits out the 5 s pause, so after 1 s none is
  // open.
  await vi.advanceTimersByTimeAsync(1_000);
  expect([...running.keys()]).toEqual([]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect([...running.keys()]).toEqual(['watch 2']);

  // A refused permission would be refused again.
  fail('OS-PLUG-GLOC-0003');
  await vi.advanceTimersByTimeAsync(10_000);
  expect([...running.keys()]).toEqual(['watch 2']);

  fail('OS-PLUG-GLOC-0002');
  // Stopping during the pause waits for watch 3 to begin and then clears it, so none is left.
  stop();
  await vi.advanceTimersByTimeAsync(10_000);
  expect([...running.keys()]).toEqual([]);
  vi.useRealTimers();
});
