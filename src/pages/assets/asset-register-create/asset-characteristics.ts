import { Component, inject, input } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer, Written } from '../../../providers/server/eam-server';
import { RunningSaves } from '../../../providers/running-saves';
import { Asset, AssetCharacteristic, assetPath } from '../asset';

/** The values of the asset's characteristics, each saved as soon as the user leaves it. */
@Component({
  selector: 'asset-characteristics',
  imports: [SCREEN_PARTS],
  template: `
    @if (characteristics().length; as count) {
      <ion-list class="block">
        <ion-list-header>
          <ion-label>{{ 'CHARACTERISTICS' | translate }} ({{ count }})</ion-label>
        </ion-list-header>
        @for (line of characteristics(); track $index) {
          <ion-item (click)="text.setFocus()">
            <div>
              {{ line.name }}
              <ion-input
                #text
                enterkeyhint="done"
                [attr.aria-label]="line.name"
                [value]="line.value"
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
  private readonly saves = inject(RunningSaves);

  readonly asset = input.required<Asset>();
  readonly characteristics = input.required<AssetCharacteristic[]>();

  protected readonly String = String;
  /** The lines under way; true for those that have been left again since. */
  private readonly running = new Map<AssetCharacteristic, boolean>();

  /** One request of a line at a time: the first gives a new line its id. */
  async saveFF(text: string, line: AssetCharacteristic): Promise<void> {
    line.value = text;
    const isRunning = this.running.has(line);
    this.running.set(line, isRunning);
    if (isRunning) return;
    do {
      this.running.set(line, false);
      try {
        await this.saves.run(`asset ${this.asset().asset_id}`, this.send(line));
        void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
      } catch (failure) {
        this.dialogCtrl.handle_error(failure);
      }
    } while (this.running.get(line));
    this.running.delete(line);
  }

  private async send(line: AssetCharacteristic): Promise<void> {
    const path = `${assetPath(this.asset().asset_code)}/characteristic`;
    if (line.line_id != null) await this.server.put(`${path}/${line.line_id}`, line);
    else line.line_id = (await this.server.post<Data<Written>>(path, line)).data.id ?? null;
  }
}
