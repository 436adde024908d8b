import { Component, inject } from '@angular/core';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { sameValue } from '../../../providers/same-value';
import { BookingHandBack, loadBookings, ToolBooking } from '../tool';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockToolsBookingsPage: Opening<{ tool_code: string }>;
  }
}

/** For whom a tool is kept, and when. */
@Component({
  selector: 'page-stock-tools-bookings',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="TOOL_P.BOOKINGS">
      <ion-button [attr.aria-label]="'ADD' | translate" (click)="addBooking()">
        <ion-icon slot="icon-only" name="add" />
      </ion-button>
    </page-header>

    <paged-list noSearch>
      <ion-item *listRow="let booking of items" button [detail]="false" (click)="openBooking(booking)">
        <ion-label>
          <h2>{{ booking.employee }}</h2>
          <p>{{ booking.tool_booking_start_time | time }} – {{ booking.tool_booking_end_time | time }}</p>
        </ion-label>
      </ion-item>
    </paged-list>
  `,
})
export class StockToolsBookingsPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly tool_code = pageParams<'StockToolsBookingsPage'>().tool_code;

  readonly items = new PagedList<ToolBooking>({ load: (page) => loadBookings(this.server, this.tool_code, page) });

  /** What the form has saved shows at once: it may be opened again before the answer. */
  ionViewWillEnter(): void {
    const saved = this.navigation.takeHandBack<BookingHandBack>(this, 'booking');
    const row = this.items.rows.find(({ tool_booking_id }) => sameValue(tool_booking_id, saved?.id));
    if (row) Object.assign(row, saved!.booking);
    void this.items.updateList();
  }

  async openBooking({ tool_booking_id }: ToolBooking): Promise<void> {
    if (!(await this.navigation.mayOpen('StockToolsBookingsEditPage'))) return;
    const booking = this.items.rows.find((row) => sameValue(row.tool_booking_id, tool_booking_id));
    if (booking) await this.navigation.push('StockToolsBookingsEditPage', { ...booking, tool_code: this.tool_code });
  }

  addBooking(): void {
    void this.navigation.push('StockToolsBookingsEditPage', { tool_code: this.tool_code });
  }
}
