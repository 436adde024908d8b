import type { BasicCodeEntry, BasicData, Freefield } from '../../../providers/records/basic-data';
import { hasMarkup, typedHtml, typedText } from '../../../providers/records/typed-text';
import { toLocalIso } from '../../../providers/server/server-time';
import { isForRequests, typeFamilies } from '../../work-orders/codes/type-families';
import type { MaintenanceRequest } from '../request';

/** What the server takes of a request, beside the site's own fields. */
const SENT = [
  'mr_id',
  'mr_previous_wo_id',
  'asset_code',
  'mr_name',
  'mr_failure_time',
  'mr_type_id',
  'mr_priority_id',
  'mr_speciality_id',
  'mr_impact_function',
  'mr_failure_mode_id',
  'error_message',
  'mr_error_message_id',
  'mr_description',
] as const;

/** What the form shows besides. */
const SHOWN = [
  'asset_name',
  'type_code',
  'type_name',
  'priority_code',
  'priority_name',
  'speciality_code',
  'speciality_name',
  'fm_code',
  'fm_name',
] as const;

type FreefieldName = `mr_ff_${number}`;

export type RequestForm = Omit<Pick<MaintenanceRequest, (typeof SENT | typeof SHOWN)[number]>, 'mr_id'> &
  Record<FreefieldName, string | undefined> & {
    /** Null until the server has the request. */
    mr_id: number | null;
    /** The description was formatted elsewhere, and is HTML here, too; else it is what was typed. */
    isFormatted: boolean;
  };

/** What the screens of assets, work orders and tasks say of the request to come. */
export interface RequestOpener {
  asset: { asset_code: string; asset_name: string };
  mr_previous_wo_id: number;
  mr_name: string;
  mr_description: string;
}

/** The types or priorities of each family that a request may have. */
export function offeredTo(data: BasicData | undefined, list: 'types' | 'priorities'): BasicCodeEntry[][] {
  return typeFamilies(data, list).map((entries) => entries.filter(isForRequests));
}

export function blankRequest(opener: Partial<RequestOpener>, data: BasicData | undefined): RequestForm {
  const [type] = offeredTo(data, 'types').flat();
  const [priority] = offeredTo(data, 'priorities')[0];
  return {
    mr_id: null,
    isFormatted: false,
    mr_previous_wo_id: opener.mr_previous_wo_id ?? 0,
    asset_code: opener.asset?.asset_code ?? '',
    asset_name: opener.asset?.asset_name ?? '',
    mr_name: opener.mr_name ?? '',
    mr_description: opener.mr_description ?? '',
    mr_failure_time: toLocalIso(new Date()),
    ...codeMembers('type', type),
    ...codeMembers('priority', priority),
    ...codeMembers('speciality'),
    mr_speciality_id: '',
    mr_impact_function: '',
    mr_failure_mode_id: '',
    fm_code: null,
    fm_name: null,
    mr_error_message_id: null,
    error_message: '',
  } as RequestForm;
}

/** The id, code and name of a type, priority or speciality, as a request holds them. */
export function codeMembers(field: 'type' | 'priority' | 'speciality', entry?: Omit<BasicCodeEntry, 'in_mr'>) {
  return {
    [`mr_${field}_id`]: entry?.id ?? null,
    [`${field}_code`]: entry?.code ?? '',
    [`${field}_name`]: entry?.name ?? '',
  };
}

/** A copy, so that what isn't saved changes nothing. */
export function editableRequest(mr: MaintenanceRequest, freefields: Freefield[]): RequestForm {
  const names = [...SENT, ...SHOWN, ...freefields.map(({ name }) => name as FreefieldName)];
  const html = mr.mr_description ?? '';
  const isFormatted = hasMarkup(html);
  return {
    ...(Object.fromEntries(names.map((name) => [name, mr[name]])) as Omit<RequestForm, 'isFormatted'>),
    mr_failure_time: toLocalIso(mr.mr_failure_time),
    mr_description: isFormatted ? html : typedText(html),
    isFormatted,
    mr_impact_function: String(mr.mr_impact_function || ''),
  };
}

/** The form as the server takes it. Fields of the site that were never filled in stay out. */
export function bodyOf(form: RequestForm, freefields: Freefield[]): object {
  const names = [...SENT, ...freefields.map(({ name }) => name as FreefieldName)];
  const sent = Object.fromEntries(names.map((name) => [name, form[name]]));
  const { mr_description, isFormatted, mr_failure_time } = form;
  return {
    ...sent,
    mr_description: isFormatted ? mr_description : typedHtml(mr_description),
    mr_failure_time: mr_failure_time || NO_TIME,
  };
}

const NO_TIME = '0000-00-00 00:00:00';
