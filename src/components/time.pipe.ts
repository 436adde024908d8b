import { inject, Pipe, PipeTransform } from '@angular/core';
import { AuthProvider } from '../providers/session/auth-provider';

/** A time of the server in the user's own format; nothing for none. */
@Pipe({ name: 'time' })
export class TimePipe implements PipeTransform {
  private readonly auth = inject(AuthProvider);

  transform(time: string | number | null | undefined): string {
    return this.auth.convertTime(time);
  }
}
