import { TestBed } from '@angular/core/testing';
import { FakeServer } from '../../testing/fake-server';
import { PermitCreation } from './permit-creation';

it('cancels the second permit that a broken connection has made, and no other', async () => {
  const row = { wo_id: 4, wp_name: 'Gas', status: 0 };
  const items = [
    { ...row, permit_id: 9, time: '2026-07-01 08:30:02' },
    { ...row, permit_id: 8, time: '2026-07-01 08:30:01' },
    { ...row, permit_id: 7, time: '2026-07-01 08:30:01', wp_name: 'Tank' },
    { ...row, permit_id: 6, time: '2026-07-01 08:20:00' },
  ];
  const server = new FakeServer().on('GET', { data: { items } }).on('P', { data: {} });
  const permits = TestBed.runInInjectionContext(() => new PermitCreation());
  await permits.create({ wo_id: 4, wp_id: 1 }, 'Gas');
  const cancelled = server.requests.filter(({ method }) => method === 'PATCH');
  expect(cancelled.map(({ path, body }) => [path, body])).toEqual([
    ['/tarvo/api/v1/maintenance/permits/8', { field: 'permit_status', value: 9 }],
  ]);
});
