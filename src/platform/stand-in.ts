/**
 * What a browser test puts in the place of hardware: it sets `window.deviceStandIn` before the app starts and
 * each device facility asks here first. On a phone nothing sets it.
 */
interface DeviceStandIn {
  platform?: 'android' | 'ios';
  /** Whatever reads codes: gives the next one or null for a cancelled scan, or throws as a broken reader does. */
  scanner?: (prompt?: string) => string | null | Promise<string | null>;
  /** The next picture of the camera (1) or the library (0); undefined for a user who backs out. May fail. */
  picture?: (source: number) => Promise<Blob | undefined>;
  /** The text of the next NFC tag, the code of the next RFID tag. May fail. */
  nfc?: () => Promise<string>;
  rfid?: () => Promise<string>;
  /** A measuring device in reach. The app puts in `measure`, to which each measured text is given. */
  meter?: { name: string; measure?: (text: string) => void };
}

export const standIn: DeviceStandIn = (globalThis as { deviceStandIn?: DeviceStandIn }).deviceStandIn ?? {};
