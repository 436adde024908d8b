import { computed, Directive, input } from '@angular/core';
import { shownHtml } from '../providers/records/typed-text';

/** Shows a text that is HTML on the server, be it formatted or just typed. */
@Directive({ selector: '[htmlText]', host: { class: 'html', '[innerHTML]': 'shown()' } })
export class HtmlText {
  readonly htmlText = input.required<string | null | undefined>();
  protected readonly shown = computed(() => shownHtml(this.htmlText() ?? ''));
}
