import { inject, Pipe, PipeTransform } from '@angular/core';
import { AuthProvider } from '../../providers/session/auth-provider';

/** A running feedback with the time of each entry in the user's own format. */
@Pipe({ name: 'feedback' })
export class FeedbackPipe implements PipeTransform {
  private readonly auth = inject(AuthProvider);

  transform(html: string): string {
    return (html ?? '').replace(
      / - (\d{4}-\d\d-\d\d \d\d:\d\d)(?=<\/strong><hr>)/g,
      (_, time: string) => ` - ${this.auth.convertTime(time)}`,
    );
  }
}
