import type { BasicDataProvider } from '../../providers/basic-data-provider';
import { sameValue } from '../../providers/same-value';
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

export async function readIssueConfig(
  basicCtrl: Pick<BasicDataProvider, 'getConfig'>,
  role: number | null,
): Promise<IssueConfig> {
  const [requester, targets, bound, approval, shown] = await Promise.all(
    [39, 46, 63, 66, 70].map((number) => basicCtrl.getConfig(number)),
  );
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
