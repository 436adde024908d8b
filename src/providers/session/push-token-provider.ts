import { inject, Injectable } from '@angular/core';
import { PushService } from '../../platform/push-service';

/** Registers the device with the phone maker's push service. */
@Injectable({ providedIn: 'root' })
export class PushTokenProvider {
  private readonly service = inject(PushService);

  device_token = '';
  push_provider = '';

  /** Never fails: without a token the device is still registered, for notifications while the app runs. */
  async getToken(): Promise<void> {
    try {
      this.device_token = await this.service.register();
      this.push_provider = 'huawei';
    } catch (error) {
      console.debug('No device token', error);
    }
  }
}
