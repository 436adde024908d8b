import { Component, inject } from '@angular/core';
import { AuthProvider } from '../../../providers/auth-provider';
import { HomeTabFrame, Tile } from '../home-tab';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    TabAssetPage: Opening;
  }
}

/** The home tab of the assets and of what engineering keeps beside them. */
@Component({
  selector: 'page-tab-asset',
  imports: [HomeTabFrame],
  template: '<home-tab title="ASSETS" [tiles]="tiles" />',
})
export class TabAssetPage {
  private readonly auth = inject(AuthProvider);

  readonly tiles: Tile[] = [
    { label: 'REGISTER', icon: 'cube', shown: this.may(10), page: 'AssetRegisterListPage' },
    { label: 'PARAMETERS', icon: 'speedometer', shown: this.may(13), page: 'AssetParameterListPage' },
    { label: 'ERROR_MESSAGES', icon: 'terminal', shown: this.may(5), page: 'EngErrorMessageListPage' },
    { label: 'CALIBRATIONS', icon: 'thermometer', shown: this.may(26), page: 'EngCalibrationsListPage' },
    { label: 'MENU.MOULDS', icon: 'barcode', shown: this.may(63), page: 'AssetMouldListPage' },
    { label: 'MAINTENANCE_PLANS', icon: 'calendar', shown: this.may(21), page: 'EngMpListPage' },
    { label: 'DOCUMENTS', icon: 'document-text', shown: this.may(24), page: 'EngDocumentsListPage' },
    { label: 'PROJECTS', icon: 'briefcase', shown: this.may(36), page: 'EngProjectsListPage' },
    { label: 'REPORTS', icon: 'bar-chart', shown: this.may(41), page: 'ReportsListPage' },
    { label: 'MENU.TRAININGS', icon: 'book', shown: this.may(55), page: 'RiskTrainingsListPage' },
    { label: 'MENU.EXAMS', icon: 'school', shown: this.may(57), page: 'RiskExamsListPage' },
    { label: 'MENU.CERTIFICATES', icon: 'ribbon', shown: this.may(47), page: 'RiskCertificateListPage' },
    { label: 'MENU.TESTS', icon: 'checkbox', shown: this.may(51), page: 'RiskTestsListPage' },
  ];

  private may(right: number): boolean {
    return this.auth.getUserRight(right) > 0;
  }
}
