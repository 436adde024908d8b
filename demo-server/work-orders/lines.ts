import { A, found, M, refuse, type Call, type Area } from '../core/api';
import { clock } from '../core/clock';
import { announce, personOf, writable } from './access';
import { createEmployeeLine, createSparePartLine, type EmployeeLine } from './record';

interface EmployeeInput {
  employee_id: number;
  wo_employee_id?: number | null;
  wo_employee_speciality_id?: number;
  speciality_id?: number;
  wo_allocated_time?: string;
  wo_allocated_hour?: string | null;
  wo_worked_time?: string | number;
  wo_worked_hour?: string | null;
}

interface SparePartInput {
  sp_id: number;
  wo_spare_part_id?: number | null;
  wo_sp_planned_quantity: number;
  wo_sp_remarks?: string;
  wo_sp_cond_safe?: number;
  wo_sp_cond_ok?: number;
  wo_sp_cond_unfit?: number;
}

/** Adds a line, or changes the one that it names. */
function saveEmployee(call: Call<EmployeeInput>) {
  const { world, user, params, body, push } = call;
  const order = writable(call);
  const id = Number(params['line'] ?? body.wo_employee_id);
  const person = found(personOf(world, body.employee_id));
  const values: Partial<EmployeeLine> = {
    person,
    wo_employee_speciality_id: Number(body.wo_employee_speciality_id ?? body.speciality_id) || person.speciality_id,
    wo_allocated_time: clock(body.wo_allocated_time),
    wo_allocated_hour: body.wo_allocated_hour || null,
    wo_worked_time: clock(body.wo_worked_time),
    wo_worked_hour: body.wo_worked_hour || null,
  };
  let line = id ? found(order.employees.find(({ wo_employee_id }) => wo_employee_id === id)) : undefined;
  if (line) Object.assign(line, values);
  else {
    line = createEmployeeLine(world, person, values);
    order.employees.push(line);
    if (person !== user) announce(push, person, order);
  }
  return { id: line.wo_employee_id };
}

/** Takes the record out of the list. */
function remove<T>(records: T[], record: T | undefined) {
  records.splice(records.indexOf(found(record)), 1);
  return { rowCount: 1 };
}

export const lines: Area = (api) => {
  const orders = `${M}/maintenance/work_orders/:id`;
  const plain = `${A}/maintenance/work_orders/:id`;

  api.post<EmployeeInput>(`${orders}/employees`, saveEmployee);
  api.post<EmployeeInput>(`${plain}/employees`, saveEmployee);
  api.put<EmployeeInput>(`${plain}/employees/:line`, saveEmployee);
  api.delete(`${orders}/employees/:line`, (call) => {
    const { employees } = writable(call);
    return remove(
      employees,
      employees.find(({ wo_employee_id }) => wo_employee_id === Number(call.params['line'])),
    );
  });

  api.post<SparePartInput>(`${orders}/spare_parts`, (call) => {
    const { world, body } = call;
    const { spareParts } = writable(call);
    const part = found(world.spareParts.find(({ id }) => id === Number(body.sp_id)));
    const quantity = Number(body.wo_sp_planned_quantity);
    if (!(quantity > 0)) throw refuse(400, 'The planned quantity is missing.');
    const values = {
      sp_id: part.id,
      wo_sp_planned_quantity: quantity,
      wo_sp_remarks: body.wo_sp_remarks ?? '',
      wo_sp_cond_safe: Number(body.wo_sp_cond_safe ?? 0),
      wo_sp_cond_ok: Number(body.wo_sp_cond_ok ?? 0),
      wo_sp_cond_unfit: Number(body.wo_sp_cond_unfit ?? 0),
    };
    const known = spareParts.find(({ wo_spare_part_id }) => wo_spare_part_id === Number(body.wo_spare_part_id));
    const line = known ? Object.assign(known, values) : createSparePartLine(world, part.id, values);
    if (!known) spareParts.push(line);
    return { rowCount: 1, id: line.wo_spare_part_id };
  });
  api.delete(`${orders}/spare_parts/:line`, (call) => {
    const { spareParts } = writable(call);
    const line = found(spareParts.find(({ wo_spare_part_id }) => wo_spare_part_id === Number(call.params['line'])));
    return line.issued_qty ? { rowCount: 0 } : remove(spareParts, line);
  });
};
