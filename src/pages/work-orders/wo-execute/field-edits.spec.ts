import { TestBed } from '@angular/core/testing';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { offline, openExecution } from '../../../testing/execution';
import { FieldEdits } from './field-edits';

it('keeps fields and failure codes without network, and shows them again', async () => {
  TestBed.configureTestingModule({ providers: [FieldEdits] });
  const { fake, said, execution } = await openExecution();
  const edits = TestBed.inject(FieldEdits);
  fake.on('PATCH ', offline);
  await edits.updateFA('fm', { id: 3, code: 'LEAK', name: 'Leakage' });
  await edits.updateFA('fc', { id: '', code: null, name: null });
  await edits.patch('wo_error_message_id', 5, { error_message: 'E5 No pressure' });
  await execution.display_wo();
  const shown = { fm_code: 'LEAK', fm_name: 'Leakage', fc_code: null, error_message: 'E5 No pressure' };
  expect(execution.wo).toMatchObject({ ...shown, wo_error_message_id: 5 });

  // The others go first, in their order; the outdated code doesn't go at all.
  said.length = 0;
  fake.requests.length = 0;
  fake.on('PATCH ', { data: { rowCount: 0 } });
  await edits.updateFA('fm', { id: 4, code: 'JAM', name: 'Jammed' });
  const bodies = fake.requests.filter(({ method }) => method === 'PATCH').map(({ body }) => body);
  expect(bodies).toEqual([{ fc_id: '' }, { field: 'wo_error_message_id', value: 5 }, { fm_id: 4 }]);
  expect([said, TestBed.inject(TaskProvider).nbToSync()]).toEqual([[], 0]);

  // What the server refuses stays for a correction.
  fake.on('PATCH ', { error: { code: 400, message: 'NO_TIME' } });
  await edits.patch('wo_downtime', 'x');
  expect([execution.wo.wo_downtime, said]).toEqual(['x', ['NO_TIME']]);
});
