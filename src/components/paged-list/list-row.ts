import { Directive, inject, input, TemplateRef } from '@angular/core';
import type { PagedList } from './paged-list';

/** How a `<paged-list>` draws a row: `<ion-item *listRow="let row of list">`. */
@Directive({ selector: '[listRow]' })
export class ListRow<Row> {
  readonly template = inject<TemplateRef<{ $implicit: Row }>>(TemplateRef);
  readonly listRowOf = input.required<PagedList<Row>>();

  static ngTemplateContextGuard<Row>(_: ListRow<Row>, context: unknown): context is { $implicit: Row } {
    return Boolean(context);
  }
}
