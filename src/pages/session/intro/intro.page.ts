import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    IntroPage: Opening;
  }
}

/** Three pictures that introduce the app, once. */
@Component({
  selector: 'page-intro',
  imports: [IonButton, IonContent],
  template: `
    <ion-content [scrollY]="false">
      <div #strip class="slides" (scroll)="follow($event)">
        @for (slide of slides; track slide) {
          <section>
            <img [src]="'assets/intro/slide' + slide + '.svg'" alt="" />
            @if (slide === 3) {
              <ion-button (click)="goToHome()">开始使用Tarvo App</ion-button>
            }
          </section>
        }
      </div>
      <div class="dots">
        @for (slide of slides; track slide) {
          <button
            type="button"
            [attr.aria-label]="slide"
            [class.current]="slide === shown"
            (click)="strip.scrollTo({ left: (slide - 1) * strip.clientWidth, behavior: 'smooth' })"
          ></button>
        }
      </div>
    </ion-content>
  `,
  styles: `
    ion-content {
      --background: #fff;
    }

    .slides {
      display: flex;
      height: 100%;
      overflow-x: auto;
      scroll-snap-type: x mandatory;
      scrollbar-width: none;
    }

    section {
      display: flex;
      flex: 0 0 100%;
      flex-direction: column;
      align-items: center;
      gap: 8px;
      scroll-snap-align: start;
    }

    img {
      height: 80%;
      max-width: 100%;
    }

    .dots {
      position: absolute;
      bottom: 4px;
      display: flex;
      justify-content: center;
      width: 100%;
    }

    .dots button {
      width: 44px;
      height: 44px;
      background: none;
    }

    .dots button::before {
      content: '';
      display: block;
      width: 8px;
      height: 8px;
      margin: auto;
      border-radius: 4px;
      background: var(--ion-color-medium-tint);
    }

    .dots .current::before {
      width: 20px;
      background: var(--ion-color-primary);
    }
  `,
})
export class IntroPage {
  private readonly navigation = inject(Navigation);

  readonly slides = [1, 2, 3];
  shown = 1;

  follow(event: Event): void {
    const { scrollLeft, clientWidth } = event.target as HTMLElement;
    this.shown = Math.round(scrollLeft / clientWidth) + 1;
  }

  goToHome(): void {
    void this.navigation.setRoot('LoginPage');
  }
}
