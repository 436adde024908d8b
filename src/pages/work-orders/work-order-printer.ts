import { inject, Injectable } from '@angular/core';
import { Printer } from '../../platform/printer';
import { API, EamServer } from '../../providers/server/eam-server';

/** Prints a work order in the server's own form. */
@Injectable({ providedIn: 'root' })
export class WorkOrderPrinter {
  private readonly server = inject(EamServer);
  private readonly printer = inject(Printer);

  async print({ wo_id, wo_name }: { wo_id: number; wo_name: string }): Promise<void> {
    const { content } = await this.server.get<{ content: string }>(`${API}/print/work_order/${wo_id}`);
    await this.printer.print(`${wo_id} ${wo_name}`, content);
  }
}
