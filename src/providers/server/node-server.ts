import { Injectable } from '@angular/core';
import { settings } from '../../settings';

/** The REST calls of the notification node server. It knows the app by a credential, not by the user's login. */
@Injectable({ providedIn: 'root' })
export class NodeServer {
  /** Nobody waits for these calls: a failure is only logged. */
  async post(node_url: string, path: string, body: object): Promise<void> {
    if (!node_url) return;
    try {
      await fetch(`${node_url}/api/v1/${path}`, {
        method: 'POST',
        headers: { Authorization: `Basic ${settings.node_credential}`, 'Content-Type': 'application/json' },
        body: JSON.stringify(body),
        signal: AbortSignal.timeout(10_000),
      });
    } catch (error) {
      console.debug('The notification server did not answer', error);
    }
  }
}
