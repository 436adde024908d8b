/**
 * What a browser test puts in the place of hardware: it sets `window.deviceStandIn` before the app starts and
 * each device facility asks here first. On a phone nothing sets it.
 */
export interface DeviceStandIn {
  platform?: 'android' | 'ios';
}

export const standIn: DeviceStandIn = (globalThis as { deviceStandIn?: DeviceStandIn }).deviceStandIn ?? {};
