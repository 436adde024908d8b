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
import { OpensSign } from './opens-sign';
import { PageHeader } from './page-header/page-header';
import { ListRow } from './paged-list/list-row';
import { PagedListComponent } from './paged-list/paged-list.component';
import { TimePipe } from './time.pipe';

/** What nearly every screen is built of. The compiler keeps only what a template uses. */
export const SCREEN_PARTS = [
  FormsModule,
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
  OpensSign,
  PagedListComponent,
  PageHeader,
  TimePipe,
  TranslatePipe,
] as const;
