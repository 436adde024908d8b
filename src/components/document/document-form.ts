import { Component, input } from '@angular/core';
import type { Freefield } from '../../providers/records/basic-data';
import { FreefieldRow } from '../freefields/freefield-row';
import { isLocked, isRequired, readField, writeField } from '../freefields/freefield-rows';
import { SCREEN_PARTS } from '../screen-parts';
import type { StatusKind } from '../../providers/records/statuses';
import type { Members } from './document';
import type { DocumentState } from './document-state';

/**
 * A document's header: its rows, and the site's own fields. Once the document is stored they give way to its lines:
 * the status and a summary stand for them, and a tap opens them.
 */
@Component({
  selector: 'document-form',
  imports: [SCREEN_PARTS, FreefieldRow],
  templateUrl: './document-form.html',
  styleUrl: './document-form.css',
})
export class DocumentForm<Header extends object, Line extends object> {
  readonly of = input.required<DocumentState<Header, Line>>();
  /** What tells this document from others: where from, where to. */
  readonly summary = input('');
  /** The names of its statuses. */
  readonly statuses = input<StatusKind>('document');

  protected readonly readField = readField;
  protected readonly isRequired = isRequired;
  protected readonly isLocked = isLocked;
  private isOpened = false;

  protected get isExpanded(): boolean {
    const document = this.of();
    return document.isNew || document.changed || this.isOpened;
  }

  protected toggle(): void {
    this.isOpened = !this.isOpened;
  }

  /** The second of the site's fields may depend on the first. */
  protected parentOf(name: string): string {
    return name.endsWith('_ff_2') ? String(this.members[name.replace(/2$/, '1')] ?? '') : '';
  }

  protected setField(field: Freefield, value: string): void {
    const { name, type } = field;
    if (type === 'cascade' && name.endsWith('_ff_1') && value !== this.members[name]) {
      this.members[name.replace(/1$/, '2')] = '';
    }
    writeField(this.members, field, value);
  }

  /** The site names its members. */
  private get members(): Members {
    return this.of().value as Members;
  }
}
