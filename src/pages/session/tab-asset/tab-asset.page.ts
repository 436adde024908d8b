import { Component, inject } from '@angular/core';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { HomeTabFrame, Tile } from '../home-tab';
import type { Opening } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    TabAssetPage: Opening;
  }
}

/** The home tab of the assets and of what engineering keeps beside them. */
@Component({
  selector: 'page-tab-asset',
  imports: [HomeTabFrame],
  template: '<home-tab heading="ASSETS" [tiles]="tiles" />',
})
export class TabAssetPage {
  private readonly auth = inject(AuthProvider);

  readonly tiles: Tile[] = [
    { label: 'REGISTER', icon: 'cube', shown: this.may(RIGHTS.assets), page: 'AssetRegisterListPage' },
    { label: 'PARAMETERS', icon: 'speedometer', shown: this.may(RIGHTS.parameters), page: 'AssetParameterListPage' },
    {
      label: 'ERROR_MESSAGES',
      icon: 'terminal',
      shown: this.may(RIGHTS.error_messages),
      page: 'EngErrorMessageListPage',
    },
    {
      label: 'CALIBRATIONS',
      icon: 'thermometer',
      shown: this.may(RIGHTS.calibrations),
      page: 'EngCalibrationsListPage',
    },
    { label: 'MENU.MOULDS', icon: 'barcode', shown: this.may(RIGHTS.moulds), page: 'AssetMouldListPage' },
    { label: 'MAINTENANCE_PLANS', icon: 'calendar', shown: this.may(RIGHTS.maintenance_plans), page: 'EngMpListPage' },
    { label: 'DOCUMENTS', icon: 'document-text', shown: this.may(RIGHTS.documents), page: 'EngDocumentsListPage' },
    { label: 'PROJECTS', icon: 'briefcase', shown: this.may(RIGHTS.projects), page: 'EngProjectsListPage' },
    { label: 'REPORTS', icon: 'bar-chart', shown: this.may(RIGHTS.reports), page: 'ReportsListPage' },
    { label: 'MENU.TRAININGS', icon: 'book', shown: this.may(RIGHTS.trainings), page: 'RiskTrainingsListPage' },
    { label: 'MENU.EXAMS', icon: 'school', shown: this.may(RIGHTS.exams), page: 'RiskExamsListPage' },
    {
      label: 'MENU.CERTIFICATES',
      icon: 'ribbon',
      shown: this.may(RIGHTS.certificates),
      page: 'RiskCertificateListPage',
    },
    { label: 'MENU.TESTS', icon: 'checkbox', shown: this.may(RIGHTS.tests), page: 'RiskTestsListPage' },
  ];

  private may(right: number): boolean {
    return this.auth.getUserRight(right) > 0;
  }
}
