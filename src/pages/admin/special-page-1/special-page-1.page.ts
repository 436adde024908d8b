import { Component, inject, viewChild } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { NumberInput } from '../../../components/form/number-input';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { BarcodeCamera } from '../../../platform/barcode-camera/barcode-camera';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    SpecialPage_1Page: Opening;
  }
}

interface TemperatureRecord {
  employee_name: string;
  /** In degrees Celsius. */
  employee_temperature: number | string | null;
}

const LOWEST = 36;

/** The keyboard comes only once what covered the screen has gone. */
const FOCUS_DELAY = 500;

/** Records the body temperature of one employee after the other. Made for Chinese sites: its texts are fixed. */
@Component({
  selector: 'page-special-page-1',
  imports: [SCREEN_PARTS, NumberInput],
  templateUrl: './special-page-1.page.html',
})
export class SpecialPage_1Page {
  private readonly camera = inject(BarcodeCamera);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly server = inject(EamServer);
  private readonly employee_name_field = viewChild.required<IonInput>('nameField');
  private readonly employee_temperature_field = viewChild.required<IonInput>('temperatureField');

  readonly saving = new Action();
  item: TemperatureRecord = {
    employee_name: inject(AuthProvider).preferences.user.name,
    employee_temperature: null,
  };

  get hasTemperature(): boolean {
    return (this.item.employee_temperature ?? '') !== '';
  }

  get isValid(): boolean {
    return this.item.employee_name !== '' && this.hasTemperature;
  }

  async saveTemperature(): Promise<void> {
    if (!this.isValid) return;
    const body = { ...this.item, employee_temperature: Number(this.item.employee_temperature) };
    if (body.employee_temperature < LOWEST) {
      await this.dialogCtrl.stdAlert('ALERT', '体温输入过低', 'OK');
      return;
    }
    const answer = await this.saving.run(async () => {
      type Reply = Data<{ tp_result: string; tp_message: string } | undefined>;
      const { data } = await this.server.post<Reply>(`${API}/admin/employee_temperature`, body);
      if (!data) throw new Error('NO_MESSAGE');
      return data;
    }, '现在保存');
    if (!answer) return;
    if (answer.tp_result !== 'ok') await this.dialogCtrl.stdAlert('ALERT', answer.tp_message, 'OK');
    await this.confirmNewTemperature();
  }

  async confirmNewTemperature(): Promise<void> {
    if (await this.dialogCtrl.stdConfirm('CONFIRM', '是否记录下一个', '是', '否')) {
      this.item = { employee_name: '', employee_temperature: null };
      setTimeout(() => void this.employee_name_field().setFocus(), FOCUS_DELAY);
    } else {
      await this.navigation.closePage(this);
    }
  }

  /** Always with the camera, whatever scanner the user has chosen. */
  async scanQRcode(): Promise<void> {
    const text = await this.camera.read('请扫描对应员工二维码').catch((failure) => {
      console.debug('Nothing was scanned', failure);
      return null;
    });
    if (text === null) return;
    this.item.employee_name = text.trim();
    setTimeout(() => void this.employee_temperature_field().setFocus(), FOCUS_DELAY);
  }
}
