/*
 * Shows a toggle only while the given camera track reports a lamp, and each tap asks that track to
 * turn the lamp on or off.
 */
import { Component, computed, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';

/** Switches the camera's lamp, on devices that have one. */
@Component({
  selector: 'torch-button',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    @if (hasTorch()) {
      <ion-button
        [color]="isOn ? 'warning' : 'light'"
        [attr.aria-label]="'TORCH' | translate"
        [attr.aria-pressed]="isOn"
        (click)="switch()"
      >
        <ion-icon slot="icon-only" name="flashlight" />
      </ion-button>
    }
  `,
  styles: `
    :host:empty {
      display: none;
    }

    ion-button {
      min-width: 64px;
      min-height: 56px;
    }
  `,
})
export class TorchButton {
  readonly camera = input<MediaStreamTrack>();
  /**
   * Both optional steps matter: there may be no track yet, and some browsers have no
   * getCapabilities. Either way the result is false and the template renders no button.
   */
  readonly hasTorch = computed(() =>
    Boolean((this.camera()?.getCapabilities?.() as { torch?: boolean } | undefined)?.torch),
  );
  isOn = false;

  async switch(): Promise<void> {
    this.isOn = !this.isOn;
    // The cast is needed because TypeScript's own constraint type doesn't list torch.
    await this.camera()?.applyConstraints({ advanced: [{ torch: this.isOn } as MediaTrackConstraintSet] });
  }
}
