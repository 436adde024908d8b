import { inject, Injectable } from '@angular/core';
import { Action } from '../../../providers/action';
import type { Attachment } from '../../../providers/attachment';
import { AuthProvider } from '../../../providers/auth-provider';
import { Data, EamServer } from '../../../providers/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import { sameValue } from '../../../providers/same-value';
import { RIGHTS } from '../../../providers/site-config';
import {
  isActive,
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

/** The permit on the screen. Its parts share it, and change it in place when the server has taken a change. */
@Injectable()
export class OpenedPermit {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);
  private readonly loading = new Action();

  /** An answer is on its way: nobody can sign before the server has it. */
  readonly answering = new Action();

  readonly permit_id = Number(pageParams<WorkPermit>().permit_id);
  readonly ur_49 = this.auth.getUserRight(RIGHTS.work_permits);
  item?: WorkPermit;
  levels: PermitLevel[] = [];
  attachments: Attachment[] = [];
  apiVersion = 0;
  /** What the validator has to say to the decision. */
  remarks = '';

  async display_permit(): Promise<void> {
    await this.loading.run(async () => {
      const { data } = await this.server.get<Data<WorkPermitBundle>>(`${PERMITS}/${this.permit_id}`);
      this.item = data.item;
      this.levels = this.levelsOf(data);
      this.showNext();
      this.attachments = data.attachments ?? this.attachments;
      this.apiVersion = Number(data.apiVersion ?? this.apiVersion);
    }, 'LOADING');
  }

  get i_am_creator(): boolean {
    return sameValue(this.item?.permit_creator_id, this.auth.preferences.user.id);
  }

  get isActive(): boolean {
    return !!this.item && isActive(this.item);
  }

  /** The creator says who signs. */
  get canAssign(): boolean {
    return this.i_am_creator && this.ur_49 > 1 && this.isActive;
  }

  isNext({ number }: PermitLevel): boolean {
    return Number(this.item?.permit_wp_next_sequence) === number;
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
  isSigned({ number }: PermitLevel): boolean {
    return number <= Number(this.item?.wp_level);
  }

  /** Opens what is to be done next: the missing validators for the creator, else the level to be signed. */
  showNext(): void {
    const missing = this.canAssign && this.levels.find((level) => this.isSigned(level) && !level.validators.length);
    const next = missing || (this.isActive && this.levels.find((level) => this.isNext(level)));
    for (const level of this.levels) level.open ||= level === next;
  }

  private levelsOf({
    item,
    validators = [],
    lines = [],
    signatures = [],
    roles = [],
  }: WorkPermitBundle): PermitLevel[] {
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
        open: this.levels.some((level) => level.number === number && level.open),
      }))
      .filter((level) => this.isSigned(level) || level.lines.length);
  }
}
