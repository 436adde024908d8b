import { inject, Injectable } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { Action } from '../../../providers/action';
import type { Attachment } from '../../../providers/records/attachment';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import { sameValue } from '../../../providers/same-value';
import { RIGHTS } from '../../../providers/records/site-config';
import {
  isActive,
  PermitAnswer,
  PERMITS,
  PermitLine,
  PermitSignature,
  PermitValidator,
  WorkPermit,
  WorkPermitBundle,
} from '../permit';

/** No permit has more. */
const LEVELS = 10;

export interface PermitLevel {
  number: number;
  label: string;
  description: string;
  /** Who may sign it, and who is to. */
  roles: string;
  validators: PermitValidator[];
  lines: PermitLine[];
  signatures: PermitSignature[];
  open: boolean;
}

interface ShownPermit {
  item: WorkPermit;
  levels: PermitLevel[];
  attachments: Attachment[];
  apiVersion: number;
}

/** What somebody signs for: neither who else signs nor how the work order gets on. */
export function contentOf({ item, levels }: ShownPermit): unknown {
  return [{ ...item, wo_status: undefined }, levels.map(({ lines, signatures }) => [lines, signatures])];
}

/** The permit on the screen, shared by its parts. */
@Injectable()
export class OpenedPermit {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);

  readonly permit_id = Number(pageParams<'WoPermitsPage'>().permit_id);
  readonly ur_49 = this.auth.getUserRight(RIGHTS.work_permits);
  readonly record = new LoadedRecord<ShownPermit>(
    async () => {
      const { data } = await this.server.get<Data<WorkPermitBundle>>(`${PERMITS}/${this.permit_id}`);
      const { item, attachments = [], apiVersion = 0 } = data;
      const levels = levelsOf(data, this.lastLevels);
      return { item, levels, attachments, apiVersion: Number(apiVersion) };
    },
    () => `permit ${this.permit_id}`,
    ({ item, levels }) => {
      this.openNext(item, levels);
      this.lastLevels = levels;
    },
  );
  /** Also while the permit itself can't be shown. */
  private lastLevels: PermitLevel[] = [];
  /** The level where something is to be done. */
  private next?: number;
  /** What the validator has to say to the decision. */
  remarks = '';
  /** Off is what goes with a decision, as long as that is on its way. */
  readonly deciding = new Action();
  /** Answers to checks that the server hasn't taken, by the check's id: nobody types them twice. */
  readonly unsent = new Map<number, PermitAnswer>();
  /** Those that are on their way, and show already. */
  readonly sending = new Set<number>();

  get item(): WorkPermit | undefined {
    return this.record.value?.item;
  }

  get levels(): PermitLevel[] {
    return this.record.value?.levels ?? [];
  }

  get attachments(): Attachment[] {
    return this.record.value?.attachments ?? [];
  }

  get i_am_creator(): boolean {
    return !!this.item && this.isCreator(this.item);
  }

  get isActive(): boolean {
    return !!this.item && isActive(this.item);
  }

  get canAssign(): boolean {
    return !!this.item && this.mayAssign(this.item);
  }

  isNext(level: PermitLevel): boolean {
    return !!this.item && isNext(this.item, level);
  }

  canSign({ validators }: PermitLevel): boolean {
    return validators.some(({ code }) => sameValue(code, this.auth.preferences.user.code));
  }

  /** The user's decision is due here. */
  canDecide(level: PermitLevel): boolean {
    const isOpen = [1, 3, 4, 5].includes(Number(this.item?.permit_status));
    return isOpen && this.isNext(level) && this.isSigned(level) && this.canSign(level);
  }

  /** Where the user's decision is due. */
  get due(): PermitLevel | undefined {
    return this.levels.find((level) => this.canDecide(level));
  }

  /** A level beyond the permit's own may still hold checks, but nobody signs it. */
  isSigned(level: PermitLevel): boolean {
    return !!this.item && isSigned(this.item, level);
  }

  /** The missing validators are the creator's to name; else the next level is to be signed. */
  private openNext(item: WorkPermit, levels: PermitLevel[]): void {
    const missing = this.mayAssign(item) && levels.find((level) => isSigned(item, level) && !level.validators.length);
    const next = missing || (isActive(item) && levels.find((level) => isNext(item, level)));
    // Once: the user may close it again.
    if (next && next.number !== this.next) next.open = true;
    this.next = next ? next.number : undefined;
  }

  private isCreator({ permit_creator_id }: WorkPermit): boolean {
    return sameValue(permit_creator_id, this.auth.preferences.user.id);
  }

  /** The creator says who signs. */
  private mayAssign(item: WorkPermit): boolean {
    return this.isCreator(item) && this.ur_49 > 1 && isActive(item);
  }
}

function isNext({ permit_wp_next_sequence }: WorkPermit, { number }: PermitLevel): boolean {
  return Number(permit_wp_next_sequence) === number;
}

function isSigned({ wp_level }: WorkPermit, { number }: Pick<PermitLevel, 'number'>): boolean {
  return number <= Number(wp_level);
}

/** What the user has opened stays open when the permit is loaded again. */
function levelsOf(
  { item, validators = [], lines = [], signatures = [], roles = [] }: WorkPermitBundle,
  shown: PermitLevel[],
): PermitLevel[] {
  const numbers = Array.from({ length: LEVELS }, (_, at) => at + 1);
  return numbers
    .map((number) => ({
      number,
      label: String(item[`permit_wp_label_${number}`] ?? ''),
      description: String(item[`permit_wp_description_${number}`] ?? ''),
      roles: String(roles.find(({ seq }) => Number(seq) === number)?.roles ?? ''),
      validators: validators.filter(({ validator_sequence }) => Number(validator_sequence) === number),
      lines: lines.filter(({ line_sequence }) => Number(line_sequence) === number),
      signatures: signatures.filter(({ signature_sequence }) => Number(signature_sequence) === number),
      open: shown.some((level) => level.number === number && level.open),
    }))
    .filter((level) => isSigned(item, level) || level.lines.length);
}
