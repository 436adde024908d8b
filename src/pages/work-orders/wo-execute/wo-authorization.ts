import { Component, inject, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { SignaturePad } from '../../../components/signature-pad/signature-pad';
import { WorkOrderExecution } from './execution';
import { SignatureImage } from './signature-image';
import { Signatures } from './signatures';
import { RecordSection } from '../../../components/record-section/record-section';

/** The signature that allows the work to start. */
@Component({
  selector: 'wo-authorization',
  imports: [IonButton, SignatureImage, SignaturePad, TranslatePipe, RecordSection],
  templateUrl: './wo-authorization.html',
  styleUrl: './signing.css',
})
export class WorkOrderAuthorization {
  protected readonly execution = inject(WorkOrderExecution);
  protected readonly signatures = inject(Signatures);
  private readonly pad = viewChild(SignaturePad);

  get isNeeded(): boolean {
    return Number(this.execution.wo.asset_authorisation_required) === 2;
  }

  authorizationClear(): void {
    this.pad()?.clear();
  }

  authorizationSave(): void {
    const pad = this.pad();
    if (pad && !pad.isEmpty) void this.signatures.authorizationSave(pad.toPicture());
  }
}
