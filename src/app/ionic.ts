import { EnvironmentProviders, inject, makeEnvironmentProviders, provideAppInitializer } from '@angular/core';
import { AngularDelegate, ConfigToken } from '@ionic/angular/common';
import { ModalController } from '@ionic/angular/modal-controller';
import { initialize } from '@ionic/core/components';

/** The phone widgets without their router, which would be a tenth of what the first screen loads. */
export function providePhoneWidgets(config: Parameters<typeof initialize>[0]): EnvironmentProviders {
  return makeEnvironmentProviders([
    { provide: ConfigToken, useValue: config },
    AngularDelegate,
    ModalController,
    provideAppInitializer(() => {
      document.documentElement.classList.add('ion-ce');
      initialize(inject(ConfigToken));
    }),
  ]);
}
