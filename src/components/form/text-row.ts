import { booleanAttribute, Component, input, model, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { FigurePipe } from '../figure.pipe';
import { NumberInput } from './number-input';

/**
 * A form's row for a text or a number that is typed. It tells each key stroke, so that nothing typed is lost. "Done" on
 * the keyboard only puts it away; with another hint ("send", "go") it sends the form.
 */
@Component({
  selector: 'text-row',
  imports: [FigurePipe, FormsModule, IonInput, IonItem, IonLabel, NumberInput, TranslatePipe],
  template: `
    @let hint = required() ? ('REQUIRED' | translate) : '';
    @if (!readonly()) {
      <ion-item [class.f_error]="required() && isEmpty">
        @if (type() === 'number') {
          <ion-input
            labelPlacement="stacked"
            [signed]="signed()"
            [enterkeyhint]="enterkeyhint()"
            [label]="label() | translate"
            [placeholder]="hint"
            [number]="value()"
            (numberChange)="value.set($any($event))"
            (keydown.enter)="enter($event)"
          >
            @if (unit()) {
              <span slot="end" class="value">{{ unit() }}</span>
            }
          </ion-input>
        } @else {
          <ion-input
            labelPlacement="stacked"
            [type]="type()"
            [autocapitalize]="capitals()"
            [enterkeyhint]="enterkeyhint()"
            [label]="label() | translate"
            [placeholder]="hint"
            [(ngModel)]="value"
            (keydown.enter)="enter($event)"
          >
            @if (unit()) {
              <span slot="end" class="value">{{ unit() }}</span>
            }
          </ion-input>
        }
      </ion-item>
    } @else if (!isEmpty) {
      <ion-item>
        <ion-label>{{ label() | translate }}</ion-label>
        <span slot="end" class="value">{{ type() === 'number' ? (value() | figure) : value() }} {{ unit() }}</span>
      </ion-item>
    }
  `,
})
export class TextRow<Value extends string | number | null | undefined> {
  private readonly input = viewChild.required(IonInput);

  readonly label = input.required<string>();
  readonly value = model.required<Value>();
  readonly type = input<'text' | 'number' | 'email' | 'tel'>('text');
  readonly required = input(false, { transform: booleanAttribute });
  /** Shows the text alone, and nothing where there is none. */
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly capitals = input<'off' | 'sentences' | 'characters'>('off');
  readonly enterkeyhint = input<'done' | 'send' | 'go'>('done');
  /** A number that may well lie below zero. */
  readonly signed = input(false, { transform: booleanAttribute });
  readonly unit = input<string | null>();

  protected get isEmpty(): boolean {
    return this.value() == null || this.value() === '';
  }

  /** For a form's first field, when its screen has come in. */
  setFocus(): Promise<void> {
    return this.input().setFocus();
  }

  /** Goes into the field; what stands there gives way to what is typed. Who is already typing there isn't disturbed. */
  async startOver(): Promise<void> {
    const field = await this.input().getInputElement();
    if (field === document.activeElement) return;
    await this.setFocus();
    field.select();
  }

  protected enter(event: Event): void {
    const field = event.target as HTMLInputElement;
    event.preventDefault();
    field.blur();
    if (this.enterkeyhint() !== 'done') field.form?.requestSubmit();
  }
}
