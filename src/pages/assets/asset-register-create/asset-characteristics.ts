import { Component, inject, input } from '@angular/core';
import type { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { ChangedMeanwhile } from '../../../providers/server/request-failure';
import { AssetBundle, AssetCharacteristic, assetPath } from '../asset';

/** The values of the asset's characteristics, each saved as soon as the user leaves it. */
@Component({
  selector: 'asset-characteristics',
  imports: [SCREEN_PARTS],
  template: `
    @if (characteristics.length; as count) {
      <ion-list class="block">
        <ion-list-header>
          <ion-label>{{ 'CHARACTERISTICS' | translate }} ({{ count }})</ion-label>
        </ion-list-header>
        @for (line of characteristics; track $index) {
          <ion-item (click)="text.setFocus()">
            <div>
              {{ line.name }}
              <ion-input
                #text
                enterkeyhint="done"
                [attr.aria-label]="line.name"
                [value]="typed.get(keyOf(line)) ?? line.value"
                (ionInput)="typed.set(keyOf(line), $event.detail.value ?? '')"
                (ionBlur)="saveFF(String(text.value ?? ''), line)"
              >
                <span slot="end" class="value">{{ line.unit }}</span>
              </ion-input>
            </div>
          </ion-item>
        }
      </ion-list>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    div {
      flex: 1;
      min-width: 0;
      padding-top: 8px;
      color: var(--ion-color-medium);
      font-size: 0.875rem;
      overflow-wrap: anywhere;
    }

    ion-input {
      --color: var(--ion-text-color);
      min-height: 36px;
      font-size: 1rem;
    }
  `,
})
export class AssetCharacteristics {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);

  readonly record = input.required<LoadedRecord<Pick<AssetBundle, 'item' | 'characteristics'>>>();

  protected readonly String = String;
  /** What the server doesn't have yet; the answer to what was saved before doesn't write over it. */
  protected readonly typed = new Map<string, string>();
  private saving: Promise<unknown> = Promise.resolve();

  protected get characteristics(): AssetCharacteristic[] {
    return this.record().value?.characteristics ?? [];
  }

  /** Several may bear the same name, and one that has no value yet has no id either. */
  protected keyOf(line: AssetCharacteristic): string {
    return `${namesakes(line, this.characteristics).indexOf(line)} ${line.name}`;
  }

  /** One at a time: the first answer gives a new line its id. */
  async saveFF(value: string, line: AssetCharacteristic): Promise<void> {
    const key = this.keyOf(line);
    const find = finderOf(line, this.characteristics);
    const before = line.value;
    await (this.saving = this.saving.then(() => this.save(value, find)));
    // What a colleague has written shows, too.
    const isAnswered = find(this.characteristics)?.value !== before || value === (before ?? '');
    if (isAnswered && this.typed.get(key) === value) this.typed.delete(key);
  }

  private async save(value: string, lineOf: Finder): Promise<void> {
    // Who has only looked into the field writes nothing back.
    if (value === (lineOf(this.characteristics)?.value ?? '')) return;
    const isSaved = await this.record().change({
      send: () => this.send(lineOf(this.characteristics), value),
      about: ({ characteristics }) => lineOf(characteristics),
    });
    if (isSaved) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  private async send(line: AssetCharacteristic | undefined, value: string): Promise<unknown> {
    if (!line) throw new ChangedMeanwhile();
    const path = `${assetPath(this.record().value!.item.asset_code)}/characteristic`;
    const sent = { ...line, value };
    return line.line_id == null ? this.server.post(path, sent) : this.server.put(`${path}/${line.line_id}`, sent);
  }
}

type Finder = (lines: AssetCharacteristic[]) => AssetCharacteristic | undefined;

function namesakes({ name }: AssetCharacteristic, lines: AssetCharacteristic[]): AssetCharacteristic[] {
  return lines.filter((other) => other.name === name);
}

/** A line that has no id yet is known by its place among its namesakes. */
function finderOf(line: AssetCharacteristic, shown: AssetCharacteristic[]): Finder {
  const { line_id } = line;
  if (line_id != null) return (lines) => lines.find((other) => other.line_id === line_id);
  const place = namesakes(line, shown).indexOf(line);
  return (lines) => namesakes(line, lines)[place];
}
