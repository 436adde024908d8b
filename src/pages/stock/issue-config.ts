import type { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { sameValue } from '../../providers/same-value';
import { CONFIG } from '../../providers/records/site-config';
import { TO_ASSET, TO_CONTRACT, TO_WORK_ORDER } from './issue';
import type { ApprovalMode } from './issue-workflow';

/** How the site wants its stock issues. */
export interface IssueConfig {
  /** 1: the user is preset as requester, 2: nobody else can be. */
  requester: number;
  /** Of `TARGETS`. */
  destinations: number[];
  /** What a new issue begins with. */
  destination: number;
  /** The user's role may only issue to what the issue was opened for. */
  isBound: boolean;
  approval: ApprovalMode;
  hasCostCenter: boolean;
}

export function issueConfig(basicCtrl: Pick<BasicDataProvider, 'config'>, role: number | null): IssueConfig {
  const requester = basicCtrl.config(CONFIG.issue_requester);
  const targets = basicCtrl.config(CONFIG.issue_destinations);
  const bound = basicCtrl.config(CONFIG.bound_issue_roles);
  const approval = basicCtrl.config(CONFIG.issue_approval);
  const shown = basicCtrl.config(CONFIG.issue_fields);
  return {
    requester: ['1', '2'].includes(requester) ? Number(requester) : 0,
    destinations: [
      ...(targets === '2' ? [] : [TO_WORK_ORDER]),
      ...[1, 2],
      ...(targets === '0' ? [] : [TO_ASSET]),
      ...(targets === '4' ? [TO_CONTRACT] : []),
    ],
    destination: targets === '1' ? TO_ASSET : TO_WORK_ORDER,
    isBound: bound.split(',').some((entry) => entry !== '' && sameValue(entry.trim(), role)),
    approval: approval === '1' || approval === '2' ? (Number(approval) as ApprovalMode) : 0,
    hasCostCenter: Number(shown.split(',')[0]) > 0,
  };
}
