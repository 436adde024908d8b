import { Injectable } from '@angular/core';

/** Hands a number to the phone's dialer. */
@Injectable({ providedIn: 'root' })
export class PhoneCalls {
  call(number: string): void {
    location.href = `tel:${encodeURIComponent(number.trim())}`;
  }
}
