import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { pictureOf } from './picture-of';

/** The picture of a person or a group; a grey figure where there is none. */
@Component({
  selector: 'chat-avatar',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (src(); as src) {
      <img alt="" [src]="src" />
    } @else {
      <ion-icon aria-hidden="true" [name]="type() === 'group' ? 'people' : 'person'" />
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: none;
      place-items: center;
      width: var(--size, 48px);
      height: var(--size, 48px);
      border-radius: 50%;
      overflow: hidden;
      background: #c3cdd5;
      color: #fff;
    }

    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }

    ion-icon {
      font-size: calc(var(--size, 48px) * 0.58);
    }
  `,
})
export class ChatAvatar {
  readonly picture = input<string | null>();
  readonly type = input('single');
  protected readonly src = computed(() => pictureOf(this.picture()));
}
