import type { Attachment } from '../../providers/records/attachment';
import type { CodeName } from '../../providers/records/code-name';
import { API, MOBILE } from '../../providers/server/eam-server';

/** The permits on the server, to read and to sign, and to change. */
export const PERMITS = `${MOBILE}/maintenance/permits`;
export const PERMIT_EDITS = `${API}/maintenance/permits`;

/** The safety clearance of one work order. Its levels are signed one after the other. */
export interface WorkPermit {
  permit_id: number;
  permit_wp_id: number;
  permit_wp_name: string;
  /** 1 when the template asks for a supplier. */
  permit_have_supplier: number;
  permit_supplier_id: number | null;
  supplier_code: string | null;
  supplier_name: string | null;
  wo_id: number;
  wo_name: string;
  wo_status: number;
  asset: string;
  location: string;
  permit_creator: string;
  permit_creator_id: number;
  permit_creation_time: string;
  permit_status: number;
  /** How many levels it has, and the one to be signed next. */
  wp_level: number;
  permit_wp_next_sequence: number;

  /** Heading and description of each level ("permit_wp_label_1" …), and the site's own fields. */
  [member: string]: unknown;
}

/** A permit as the lists show it. */
export interface PermitRow {
  permit_id: number;
  wp_name: string;
  status: number;
  wo_id: number;
  wo_name: string;
  time: string;
}

export interface PermitOption {
  line_option_id: number;
  line_option_name: string;
}

/** A check that a level's validators answer before they sign. */
export interface PermitLine {
  line_permit_id: number;
  line_sequence: number;
  line_name: string;
  line_type: 'text' | 'date_time' | 'checkbox' | 'select' | 'employee';
  line_options: PermitOption[];
  /** The ids of the ticked options, or a text. */
  line_result: PermitAnswer | null;
  line_is_required: number;
}

export type PermitAnswer = string | number[];

/** An employee who may sign a level, by the id of the assignment. */
export type PermitValidator = CodeName;

/** What was decided at a level: 6 accepted, 2 returned to the creator, 9 declined. */
export interface PermitSignature {
  signature_sequence: number;
  signature_done_by: string;
  signature_time: string;
  signature_remarks: string;
  signature_result: number;
}

export interface WorkPermitBundle {
  item: WorkPermit;
  validators?: (PermitValidator & { validator_sequence: number })[];
  lines?: PermitLine[];
  signatures?: PermitSignature[];
  roles?: { seq: number; roles: string }[];
  /** From 1 on the server lets a validator return a permit. */
  apiVersion?: number;
  attachments?: Attachment[];
}

export interface PermitTemplate extends CodeName {
  /** 1 when its permits name a supplier. */
  have_supplier: number;
}

export const [RETURNED, ACCEPTED, DECLINED] = [2, 6, 9];
/** What a confirmed permit is until its last signature, and what its creator may still make of it. */
export const [ON_GOING, CANCELLED] = [5, 9];

export function isActive({ permit_status }: Pick<WorkPermit, 'permit_status'>): boolean {
  return Number(permit_status) < 6;
}

export function isMissing({ line_is_required, line_result }: PermitLine): boolean {
  return Number(line_is_required) === 1 && !line_result?.length;
}

/** What the screens that ask for an answer need of a check. */
export type PermitQuestion = Pick<PermitLine, 'line_name' | 'line_type' | 'line_options' | 'line_result'>;
