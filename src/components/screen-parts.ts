import { FormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonListHeader } from '@ionic/angular/ion-list-header';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { TranslatePipe } from '@ngx-translate/core';
import { FigurePipe } from './figure.pipe';
import { FormFooter } from './form/form-footer';
import { TextRow } from './form/text-row';
import { HtmlRow } from './html-row';
import { HtmlText } from './html-text';
import { LoadState } from './load-state/load-state';
import { OpensSign } from './opens-sign';
import { PageHeader } from './page-header/page-header';
import { ListRow } from './paged-list/list-row';
import { PagedListComponent } from './paged-list/paged-list.component';
import { StatusBadge } from './status-badge/status-badge';
import { TimePipe } from './time.pipe';
import { ValueRows } from './value-rows';

/** What nearly every screen is built of. The compiler keeps only what a template uses. */
export const SCREEN_PARTS = [
  FigurePipe,
  FormFooter,
  FormsModule,
  HtmlRow,
  HtmlText,
  IonButton,
  IonContent,
  IonFooter,
  IonIcon,
  IonInput,
  IonItem,
  IonLabel,
  IonList,
  IonListHeader,
  IonSpinner,
  IonTextarea,
  ListRow,
  LoadState,
  OpensSign,
  PagedListComponent,
  PageHeader,
  StatusBadge,
  TextRow,
  TimePipe,
  TranslatePipe,
  ValueRows,
] as const;
