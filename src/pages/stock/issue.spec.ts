import { issueConfig } from './issue-config';
import { issueSteps } from './issue-workflow';

it.each<[string, Partial<Parameters<typeof issueSteps>[0]>, string]>([
  ['without a line', { hasLines: false }, ''],
  ['without an approval before', {}, 'SUBMIT DECLINE'],
  ['submitted', { status: 5 }, 'SUBMIT DECLINE'],
  ['validated', { status: 6 }, ''],
  ['of somebody who approves nothing', { wf_12: 0, wf_24: 0 }, 'SUBMIT'],
  ['new, with an approval before', { mode: 1 }, 'PRE_SUBMIT ISSUE_P.PRE_VALIDATE DECLINE'],
  ['pre-submitted', { mode: 1, status: 1 }, 'ISSUE_P.PRE_VALIDATE DECLINE'],
  ['pre-submitted, of somebody who only validates', { mode: 1, status: 1, wf_24: 0 }, 'DECLINE'],
  ['pre-approved', { mode: 1, status: 2 }, 'SUBMIT DECLINE'],
  ['pre-approved, without a submission', { mode: 2, status: 2 }, 'DECLINE'],
])('offers the steps of an issue %s', (_, given, steps) => {
  const standing = { status: 0, hasLines: true, mode: 0, wf_12: 1, wf_24: 1, ...given } as const;
  expect(issueSteps(standing).join(' ')).toBe(steps);
});

it.each([
  ['', [0, 1, 2, 3], 0],
  ['0', [0, 1, 2], 0],
  ['1', [0, 1, 2, 3], 3],
  ['2', [1, 2, 3], 0],
  ['4', [0, 1, 2, 3, 4], 0],
])('offers the destinations of setting "%s"', (value, destinations, destination) => {
  const config = (number: number) => ({ 46: value, 63: '2,3', 66: '3' })[number] ?? '';
  expect(issueConfig({ config }, 3)).toMatchObject({
    destinations,
    destination,
    isBound: true,
    approval: 0,
    hasCostCenter: false,
  });
});
