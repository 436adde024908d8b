import { randomUUID } from 'node:crypto';
import { refuse, type Refusal } from './api';

export interface Device {
  manufacturer: string;
  model: string;
}

export interface Session {
  token: string;
  /** Code of the person. */
  code: string;
  device?: Device;
  replacedBy?: Device & { time: string };
}

export class Sessions {
  private readonly byToken = new Map<string, Session>();

  /**
   * Signing in on another device ends the sessions of the first one.
   * A renewed login doesn't name its device: it counts as the one that the person used last, and ends nothing.
   */
  start(code: string, device: Device | undefined, time: string): Session {
    const others = [...this.byToken.values()].filter((session) => session.code === code);
    if (device) {
      for (const other of others) {
        const same = other.device?.manufacturer === device.manufacturer && other.device.model === device.model;
        if (other.device && !same) other.replacedBy ??= { ...device, time };
      }
    }
    const session: Session = { token: randomUUID(), code, device: device ?? others.at(-1)?.device };
    this.byToken.set(session.token, session);
    return session;
  }

  find(token: string): Session | undefined {
    const session = this.byToken.get(token);
    return session?.replacedBy ? undefined : session;
  }

  isSignedIn(code: string): boolean {
    return [...this.byToken.values()].some((session) => session.code === code && !session.replacedBy);
  }

  end(token: string): void {
    this.byToken.delete(token);
  }

  endAll(code: string): void {
    for (const session of this.byToken.values()) if (session.code === code) this.end(session.token);
  }

  refusal(token: string): Refusal {
    const keys = this.byToken.get(token)?.replacedBy;
    return refuse(401, 'SESSION_EXPIRED', keys ? { keys } : {});
  }
}
