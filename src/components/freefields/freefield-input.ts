import { inject, Injectable } from '@angular/core';
import type { Freefield } from '../../providers/records/basic-data';
import { Navigation } from '../../providers/navigation/navigation';
import { QrScannerProvider } from '../../providers/qr-scanner-provider';
import { isNoTime } from '../../providers/server/server-time';

/** What the pickers of values close with. */
export interface ValuePick<Value = string> {
  value: Value;
}

/** What it takes to ask for a value; a column of a free table has it too. */
export type AskedField = Pick<Freefield, 'name' | 'description' | 'type'>;

/** Asks for the values of the free fields that aren't typed in. */
@Injectable({ providedIn: 'root' })
export class FreefieldInput {
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);

  /**
   * Gives the field's new text, or undefined when the user keeps the old one. A cascade's choice depends on the
   * value of its parent field.
   */
  async ask(field: AskedField, value: string | null | undefined, value_parent = ''): Promise<string | undefined> {
    const { name, description: title } = field;
    switch (field.type) {
      case 'select':
        return (await this.navigation.openModal('ModalSearchFreefieldPage', field))?.value;
      case 'multiple': {
        const params = { freefield: field, results: value ?? '' };
        const pick = await this.navigation.openModal('ModalSearchFreefieldMultiplePage', params);
        return pick?.value.join(',');
      }
      case 'cascade':
        return (await this.navigation.openModal('ModalFreefieldCascadePage', { field, value_parent }))?.value;
      case 'time': {
        const params = { field: name, title, current_value: value ?? '' };
        return (await this.navigation.openModal('ModalTimeInputPage', params))?.value;
      }
      case 'date':
        return (await this.askDate(title, value, true))?.slice(0, 10);
      case 'datetime':
        return (await this.askDate(title, value, false))?.slice(0, 16).replace('T', ' ');
      case 'scan':
        return this.scan();
      default:
        return undefined;
    }
  }

  private async askDate(title: string, value: string | null | undefined, dateOnly: boolean) {
    // An empty field proposes the present.
    const params = { mp_next_date: isNoTime(value) ? undefined : value, title, dateOnly };
    return (await this.navigation.openModal('EngMpReleasePage', params))?.value;
  }

  private async scan(): Promise<string | undefined> {
    const text = await this.qrscanner.scanText();
    return text && this.qrscanner.getAssetCode(text).trim();
  }
}
