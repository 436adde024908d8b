/** 0: submitted and validated, 1: pre-approved before that, 2: pre-approved and validated without a submission. */
export type ApprovalMode = 0 | 1 | 2;

export type IssueStep = 'PRE_SUBMIT' | 'ISSUE_P.PRE_VALIDATE' | 'SUBMIT' | 'DECLINE';

interface Standing {
  status: number;
  hasLines: boolean;
  mode: ApprovalMode;
  /** Above 0 for those who validate, and for those who pre-approve. */
  wf_12: number;
  wf_24: number;
}

/** What can be done with an issue beside its validation. */
export function issueSteps({ status, hasLines, mode, wf_12, wf_24 }: Standing): IssueStep[] {
  if (!hasLines || status < 0 || status >= 6) return [];
  const steps: [IssueStep, boolean][] = [
    ['PRE_SUBMIT', mode > 0 && status === 0],
    ['ISSUE_P.PRE_VALIDATE', mode > 0 && status < 2 && wf_24 > 0],
    ['SUBMIT', mode === 0 || (mode === 1 && status > 1)],
    ['DECLINE', wf_12 > 0 || wf_24 > 0],
  ];
  return steps.filter(([, isOffered]) => isOffered).map(([step]) => step);
}
