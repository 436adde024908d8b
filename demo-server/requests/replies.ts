import { basicRecords } from '../basic-data/data';
import { errorMessages } from '../engineering/data';
import { attachments, contentType } from '../files/data';
import type { Person } from '../plant/people';
import { NO_TIME, type World } from '../plant/world';
import { SITE_RULES } from '../work-orders/register';
import type { WorkOrder } from '../work-orders/record';
import type { MaintenanceRequest } from './data';

/** Files of a record; pictures come with themselves as thumbnails. */
export const filesOf = (world: World, page: string, id?: number) =>
  attachments(world)
    .filter((file) => file.page === page && file.target === id)
    .map(({ id, name, ext, bytes }) => ({
      id,
      name,
      ext,
      ...(contentType(ext).startsWith('image/') && {
        base64: `data:${contentType(ext)};base64,${bytes.toString('base64')}`,
      }),
    }));

const canConfirm = ({ order, requester }: MaintenanceRequest, user: Person) =>
  order?.wo_status === 6 && requester === user ? 1 : 0;

export const requestRow = (world: World, user: Person, request: MaintenanceRequest) => ({
  id: request.mr_id,
  name: request.mr_name,
  status: request.mr_status,
  time: request.mr_failure_time,
  asset_code: request.asset.code,
  asset_name: request.asset.name,
  priority_id: request.priority.id,
  base64: filesOf(world, 'mr', request.mr_id).find(({ base64 }) => base64)?.base64 ?? '',
  can_confirm: canConfirm(request, user),
  ...(request.order && { wo_status: request.order.wo_status }),
});

const failureMode = ({ mr_failure_mode_id }: MaintenanceRequest) =>
  basicRecords.failure_modes.flatMap(({ fm }) => fm).find(({ id }) => id === mr_failure_mode_id);

export function requestReply(world: World, user: Person, request: MaintenanceRequest) {
  const { asset, requester, type, priority, speciality, order, createdAt, canceller, ...plain } = request;
  const location = world.locations.find(({ id }) => id === asset.location_id);
  const { position: [latitude, longitude] = [0, 0], authorisation = 0 } = SITE_RULES[asset.code] ?? {};
  const mode = failureMode(request);
  return {
    ...plain,
    mr_requester_id: requester.id,
    employee_code: requester.code,
    employee_name: requester.name,
    employee_phone: requester.phone,
    asset_code: asset.code,
    asset_name: asset.name,
    location_code: location?.code ?? '',
    location_name: location?.name ?? '',
    asset_latitude: latitude,
    asset_longitude: longitude,
    asset_altitude: null,
    asset_authorisation_required: authorisation,
    mr_type_id: type?.id ?? null,
    type_code: type?.code ?? '',
    type_name: type?.name ?? '',
    mr_priority_id: priority.id,
    priority_code: priority.code,
    priority_name: priority.name,
    mr_speciality_id: speciality?.id ?? 0,
    speciality_code: speciality?.code ?? '',
    speciality_name: speciality?.name ?? '',
    fm_code: mode?.code ?? '',
    fm_name: mode?.name ?? '',
    error_message:
      errorMessages(world).find(({ error_message_id }) => error_message_id === request.mr_error_message_id)
        ?.error_message ?? '',
    ...orderReply(order),
    can_confirm: canConfirm(request, user),
  };
}

function orderReply(order?: WorkOrder) {
  if (!order) return { wo_id: null, wo_status: null };
  const technician = order.employees[0]?.person;
  const { responsible } = order;
  return {
    wo_id: order.wo_id,
    wo_status: order.wo_status,
    wo_responsible_id: responsible?.id ?? 0,
    wo_responsible_code: responsible?.code ?? '',
    wo_responsible_name: responsible?.name ?? '',
    wo_responsible_phone: responsible?.phone ?? '',
    wo_technician_id: technician?.id ?? null,
    wo_technician_code: technician?.code ?? '',
    wo_technician_name: technician?.name ?? '',
    wo_schedule_time: order.wo_schedule_time,
    wo_target_time: order.wo_target_time,
    wo_finish_time: order.wo_finish_time,
    wo_feedback: order.wo_feedback,
    wo_confirmation: order.wo_confirmation,
    wo_confirmation_time: order.wo_confirmation_time,
    wo_confirmor: order.wo_confirmor,
    wo_downtime: order.wo_downtime,
    wo_prod_losses: order.wo_prod_losses,
  };
}

export const declinedReply = (request: MaintenanceRequest) => ({
  mr_id: request.mr_id,
  mr_name: request.mr_name,
  asset_code: request.asset.code,
  asset_name: request.asset.name,
  mr_status: request.mr_status,
  mr_requester: `${request.requester.code} ${request.requester.name}`,
  mr_failure_time: request.mr_failure_time,
  mr_type_code: request.type?.code ?? '',
  mr_type_name: request.type?.name ?? '',
  mr_priority_code: request.priority.code,
  mr_priority_name: request.priority.name,
  mr_speciality_code: request.speciality?.code ?? '',
  mr_speciality_name: request.speciality?.name ?? '',
  fm_code: failureMode(request)?.code ?? '',
  fm_name: failureMode(request)?.name ?? '',
  mr_canceller: request.canceller ? `${request.canceller.code} ${request.canceller.name}` : '',
  mr_cancel_time: request.mr_cancel_time,
  mr_cancel_description: request.mr_cancel_description,
});

/** What the work order's own times tell of its way. */
export function timeline(order: WorkOrder, request?: MaintenanceRequest) {
  const worker = order.employees[0]?.person.name ?? order.creator.name;
  const changes = [
    { value: 3, time: order.wo_schedule_time === NO_TIME ? NO_TIME : order.wo_creation_time, user: order.creator.name },
    { value: 5, time: order.wo_start_time, user: worker },
    { value: 6, time: order.wo_finish_time, user: worker },
    { value: 7, time: order.wo_confirmation_time, user: order.wo_confirmor },
  ];
  return {
    changes: changes.filter(({ time }) => time !== NO_TIME).map((change) => ({ field: 'wo_status', ...change })),
    creation: {
      mr_requester: request?.requester.name ?? '',
      mr_request_time: request?.createdAt ?? '0',
      wo_creator: order.creator.name,
      wo_creation_time: order.wo_creation_time,
    },
  };
}
