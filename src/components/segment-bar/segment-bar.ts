import { booleanAttribute, Component, input, model, output } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';

export interface Segment<Value> {
  value: Value;
  /** A translation key, or a text of the server. */
  label: string;
  /** What it holds is overdue. */
  late?: boolean;
}

/** Narrows a list to one of a few kinds. A tap on the chosen one counts too: it loads the list again. */
@Component({
  selector: 'segment-bar',
  imports: [IonBadge, IonLabel, IonSegment, IonSegmentButton, IonToolbar, TranslatePipe],
  templateUrl: './segment-bar.html',
  styleUrl: './segment-bar.css',
})
export class SegmentBar<Value extends string | number> {
  readonly segments = input.required<Segment<Value>[]>();
  readonly value = model.required<Value>();
  /** How many rows each segment holds; none shows for 0. */
  readonly counts = input<Partial<Record<Value, number | null>>>();
  /** For many segments: each as wide as its text, in a row that scrolls. */
  readonly scrollable = input(false, { transform: booleanAttribute });
  /** The look of the other platform tells a second bar from the first. */
  readonly mode = input<'ios' | 'md'>();
  readonly chosen = output<Value>();

  choose(value: Value): void {
    this.value.set(value);
    this.chosen.emit(value);
  }
}
