import { Component, inject, input } from '@angular/core';
import type { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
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
                [value]="line.value"
                (ionBlur)="saveFF(String(text.value ?? ''), line.name)"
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
  private saving: Promise<unknown> = Promise.resolve();

  protected get characteristics(): AssetCharacteristic[] {
    return this.record().value?.characteristics ?? [];
  }

  /** One at a time: the first answer gives a new line its id. */
  async saveFF(value: string, name: string): Promise<void> {
    await (this.saving = this.saving.then(() => this.save(value, name)));
  }

  private async save(value: string, name: string): Promise<void> {
    const lineOf = (lines: AssetCharacteristic[]) => lines.find((line) => line.name === name);
    // Who has only looked into the field writes nothing back.
    if (value === (lineOf(this.characteristics)?.value ?? '')) return;
    const isSaved = await this.record().change({
      send: () => this.send({ ...lineOf(this.characteristics)!, value }),
      about: ({ characteristics }) => lineOf(characteristics),
    });
    if (isSaved) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  private send(line: AssetCharacteristic): Promise<unknown> {
    const path = `${assetPath(this.record().value!.item.asset_code)}/characteristic`;
    return line.line_id == null ? this.server.post(path, line) : this.server.put(`${path}/${line.line_id}`, line);
  }
}
