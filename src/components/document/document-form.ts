import { Component, input } from '@angular/core';
import { FreefieldRow } from '../freefields/freefield-row';
import { SCREEN_PARTS } from '../screen-parts';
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

  private isOpened = false;

  protected get isExpanded(): boolean {
    const document = this.of();
    return document.isNew || document.changed || this.isOpened;
  }

  protected toggle(): void {
    this.isOpened = !this.isOpened;
  }

  /** The site names its members. */
  protected get members(): Members {
    return this.of().value as Members;
  }
}
