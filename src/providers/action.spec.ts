/*
 * Follows one action through a pending run, a refused second run, a failure and a new start, with
 * the error dialog stubbed.
 */
import { TestBed } from '@angular/core/testing';
import { Action } from './action';
import { DialogProvider } from './dialog-provider';

it('an action runs once at a time, reports its failure and can be tried again', async () => {
  const report = vi.spyOn(TestBed.inject(DialogProvider), 'handle_error').mockReturnValue();
  const action = TestBed.runInInjectionContext(() => new Action());
  let fail: (reason: Error) => void = () => undefined;
  // The promise's executor runs before run() returns, so `fail` already holds the reject function
  // that settles this run later.
  const first = action.run(() => new Promise((_, reject) => (fail = reject)));
  const second = vi.fn();
  expect([action.busy, await action.run(second)]).toEqual([true, undefined]);
  const failure = new Error('refused');
  fail(failure);
  await first;
  expect(second).not.toHaveBeenCalled();
  expect(report).toHaveBeenCalledExactlyOnceWith(failure);
  expect(await action.run(async () => 'done')).toBe('done');
});
