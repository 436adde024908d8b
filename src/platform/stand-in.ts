/**
 * What a browser test puts in the place of hardware: it sets `window.deviceStandIn` before the app starts and
 * each device facility asks here first. On a phone nothing sets it.
 */
export interface DeviceStandIn {
  platform?: 'android' | 'ios';
  /** The next picture of the camera (1) or the library (0); undefined for a user who backs out. May fail. */
  picture?: (source: number) => Promise<Blob | undefined>;
}

export const standIn: DeviceStandIn = (globalThis as { deviceStandIn?: DeviceStandIn }).deviceStandIn ?? {};
