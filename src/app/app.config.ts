import { ApplicationConfig, ErrorHandler, provideZoneChangeDetection } from '@angular/core';
import { provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { TextTableLoader } from '../providers/language-provider';
import { PAGE_REGISTRY } from '../providers/navigation/page-registry';
import { AppErrorHandler } from './app-error-handler';
import { providePhoneWidgets } from './ionic';
import { pages } from './pages';

export const appConfig: ApplicationConfig = {
  providers: [
    provideZoneChangeDetection({ eventCoalescing: true }),
    // The back button follows the app's own rule, and alerts show text, never markup.
    providePhoneWidgets({ hardwareBackButton: false, innerHTMLTemplatesEnabled: false }),
    provideTranslateService({ loader: provideTranslateLoader(TextTableLoader) }),
    { provide: ErrorHandler, useClass: AppErrorHandler },
    { provide: PAGE_REGISTRY, useValue: pages },
  ],
};
