import { Component, inject } from '@angular/core';
import dayjs from 'dayjs';
import { DateField } from '../../../components/date-field/date-field';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { ValueRow } from '../../../components/value-rows';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { RequestFailure } from '../../../providers/server/request-failure';
import { sameValue } from '../../../providers/same-value';
import { SentOnce } from '../../../providers/server/sent-once';
import { serverTime, toLocalIso } from '../../../providers/server/server-time';
import { BookingHandBack, bookingsPath, loadBookings, ToolBooking } from '../tool';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** The tool alone for a new booking. */
    StockToolsBookingsEditPage: Opening<ToolBooking | Pick<ToolBooking, 'tool_code'>>;
  }
}

const FULL_PAGE = 15;

/** Keeps a tool for somebody. Only who it is kept for can change a booking, and only until it has passed. */
@Component({
  selector: 'page-stock-tools-bookings-edit',
  imports: [SCREEN_PARTS, DateField, PickerRow],
  templateUrl: './stock-tools-bookings-edit.page.html',
})
export class StockToolsBookingsEditPage {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);

  readonly item = new Draft<ToolBooking>(this.opened());
  readonly can_edit = this.mayEdit(this.item.value);
  readonly saving = new Action();
  private readonly stored = new LoadedRecord(async () => ({
    booking: await this.find(({ tool_booking_id }) => sameValue(tool_booking_id, this.item.value.tool_booking_id)),
  }));
  private readonly creation = new SentOnce(
    'tool_booking_id',
    async (booking: ToolBooking) => [(await this.findOther(booking)) ?? []].flat(),
    ([other], booking) => (isSame(other, booking) ? other : undefined),
  );

  protected get isBusy(): boolean {
    return this.saving.busy || this.stored.isChanging;
  }

  get isStored(): boolean {
    return this.item.value.tool_booking_id !== null;
  }

  get isValid(): boolean {
    const { tool_booking_employee_id, tool_booking_start_time, tool_booking_end_time } = this.item.value;
    return Boolean(tool_booking_employee_id && tool_booking_start_time && tool_booking_end_time);
  }

  /** A tool is mostly wanted for two hours. */
  get endProposal(): string {
    return toLocalIso(
      dayjs(this.item.value.tool_booking_start_time || undefined)
        .add(2, 'hours')
        .toDate(),
    );
  }

  rows(booking: ToolBooking): ValueRow[] {
    return [
      ['TOOL_P.BOOKED_FOR', booking.employee],
      ['TOOL_P.BOOKING_START_TIME', this.auth.convertTime(booking.tool_booking_start_time)],
      ['TOOL_P.BOOKING_END_TIME', this.auth.convertTime(booking.tool_booking_end_time)],
      ['REMARKS', booking.tool_booking_remarks],
    ];
  }

  setEmployee({ id, code, name }: CodeName): void {
    Object.assign(this.item.value, { tool_booking_employee_id: id, employee: `${code} ${name}` });
  }

  async saveBooking(): Promise<void> {
    if (!this.isValid) return;
    await this.saving.run(async () => {
      const { value } = this.item;
      const path = bookingsPath(value.tool_code);
      const put = (booking: ToolBooking) => this.server.put(`${path}/${booking.tool_booking_id}`, withOffsets(booking));
      try {
        if (this.isStored) {
          await this.item.store(() => this.read(), put, ['tool_booking_start_time', 'tool_booking_end_time']);
        } else {
          const saved = this.item.saving();
          const post = () => this.server.post(path, withOffsets(value));
          await this.creation.send(value, post, ({ tool_booking_id }) => put({ ...value, tool_booking_id }));
          saved();
        }
      } catch (failure) {
        if (!(failure instanceof RequestFailure) || failure.message !== 'overlap') throw failure;
        return this.refuse(await this.findOther(value).catch(() => undefined));
      }
      if (!this.item.changed) await this.navigation.closePage(this);
    });
  }

  handBack(): BookingHandBack {
    const booking = this.item.toJSON();
    return { kind: 'booking', id: booking.tool_booking_id ?? undefined, booking };
  }

  async deleteBooking(): Promise<void> {
    const { tool_code, tool_booking_id } = this.item.value;
    this.stored.value = { booking: this.item.value };
    const isDeleted = await this.stored.change({
      ask: () => this.dialogCtrl.stdConfirm('ALERT', 'ARE_YOU_SURE', 'OK', 'CANCEL'),
      send: () => this.server.delete(`${bookingsPath(tool_code)}/${tool_booking_id}`),
      about: ({ booking }) => booking?.tool_booking_id,
      deletes: true,
    });
    if (!isDeleted) return;
    this.item.load(this.item.value);
    await this.navigation.closePage(this);
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.item.changed);
  }

  private opened(): ToolBooking {
    const booking = pageParams<'StockToolsBookingsEditPage'>();
    if ('tool_booking_id' in booking && booking.tool_booking_id !== null) return withLocalTimes(booking);
    const { id, code, name } = this.auth.preferences.user;
    return {
      tool_code: booking.tool_code,
      tool_booking_id: null,
      tool_booking_employee_id: id,
      tool_booking_start_time: '',
      tool_booking_end_time: '',
      tool_booking_remarks: '',
      tool_booking_created_by: '',
      tool_booking_creation_time: '',
      employee: `${code} ${name}`,
    };
  }

  /** One that is gone is the server's to refuse. */
  private async read(): Promise<ToolBooking> {
    const { tool_code, tool_booking_id } = this.item.value;
    const now = await this.find((booking) => sameValue(booking.tool_booking_id, tool_booking_id));
    return now ? withLocalTimes({ ...now, tool_code }) : this.item.toJSON();
  }

  private mayEdit({ tool_booking_id, tool_booking_employee_id, tool_booking_end_time }: ToolBooking): boolean {
    const isOwn = sameValue(tool_booking_employee_id, this.auth.preferences.user.id);
    return tool_booking_id === null || (isOwn && tool_booking_end_time > toLocalIso(new Date()));
  }

  /** Which booking is in the way: the server only says that there is one. */
  private findOther(own: ToolBooking): Promise<ToolBooking | undefined> {
    const [start, end] = [own.tool_booking_start_time, own.tool_booking_end_time].map(wallClock);
    return this.find(
      (booking) =>
        !sameValue(booking.tool_booking_id, own.tool_booking_id) &&
        booking.tool_booking_start_time < end &&
        booking.tool_booking_end_time > start,
    );
  }

  private async find(isIt: (booking: ToolBooking) => boolean): Promise<ToolBooking | undefined> {
    for (let page = 1; ; page++) {
      const bookings = await loadBookings(this.server, this.item.value.tool_code, page);
      const found = bookings.find(isIt);
      if (found || bookings.length < FULL_PAGE) return found;
    }
  }

  private async refuse(other?: ToolBooking): Promise<void> {
    const lines = [this.dialogCtrl.text('TOOL_P.BOOKING_OVERLAP')];
    if (other) {
      const [start, end] = [other.tool_booking_start_time, other.tool_booking_end_time];
      lines.push(other.employee, `${this.auth.convertTime(start)} – ${this.auth.convertTime(end)}`);
    }
    await this.dialogCtrl.stdAlert('ALERT', lines.join('\n\n').replace(/\n\n(?=[^\n]*$)/, '\n'), 'CLOSE');
  }
}

function withLocalTimes(booking: ToolBooking): ToolBooking {
  return withTimes(booking, toLocalIso);
}

/** The server turns times into its own clock: each goes with the offset that the device has on that day. */
function withOffsets(booking: ToolBooking): ToolBooking {
  return withTimes(booking, (time) => dayjs(time).format());
}

function withTimes(booking: ToolBooking, write: (time: string) => string): ToolBooking {
  return {
    ...booking,
    tool_booking_start_time: write(booking.tool_booking_start_time),
    tool_booking_end_time: write(booking.tool_booking_end_time),
  };
}

function wallClock(time: string): string {
  return serverTime(new Date(time));
}

function isSame(stored: ToolBooking, sent: ToolBooking): boolean {
  return (
    sameValue(stored.tool_booking_employee_id, sent.tool_booking_employee_id) &&
    stored.tool_booking_start_time === wallClock(sent.tool_booking_start_time) &&
    stored.tool_booking_end_time === wallClock(sent.tool_booking_end_time)
  );
}
