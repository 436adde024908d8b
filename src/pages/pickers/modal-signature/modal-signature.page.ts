import { Component, inject, OnDestroy, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { SignaturePad } from '../../../components/signature-pad/signature-pad';
import { OrientationLock } from '../../../platform/orientation-lock';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSignaturePage: Opening<{ width: number }, { base64: string }>;
  }
}

/** The height of every signature on a form and on the server. */
const HEIGHT = 126;

/** Takes a signature on the whole screen, turned to landscape, and hands it back in the size of the form's pad. */
@Component({
  selector: 'page-modal-signature',
  imports: [IonButton, IonButtons, IonHeader, IonTitle, IonToolbar, SignaturePad, TranslatePipe],
  templateUrl: './modal-signature.page.html',
  styleUrl: './modal-signature.page.css',
})
export class ModalSignaturePage implements OnDestroy {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly orientation = inject(OrientationLock);
  private readonly width = pageParams<'ModalSignaturePage'>().width;
  private readonly pad = viewChild.required(SignaturePad);

  constructor() {
    void this.orientation.lock('landscape');
  }

  ngOnDestroy(): void {
    void this.orientation.lock('portrait');
  }

  signatureClear(): void {
    this.pad().clear();
  }

  /** An empty pad would be taken for a signature wherever one is required. */
  async saveSignature(): Promise<void> {
    if (this.pad().isEmpty) return void (await this.dialogCtrl.stdAlert('ALERT', 'PLEASE_SIGN_SIGNATURE', 'OK'));
    await this.navigation.closePage<'ModalSignaturePage'>(this, { base64: this.pad().toPicture(this.width, HEIGHT) });
  }

  dismiss(): void {
    void this.navigation.closePage<'ModalSignaturePage'>(this);
  }
}
