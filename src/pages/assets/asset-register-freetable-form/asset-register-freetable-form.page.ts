import { Component } from '@angular/core';
import { FreeTableForm, FreeTableFormParams } from '../../../components/free-tables/free-table-form';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetRegisterFreetableFormPage: Opening<FreeTableFormParams>;
  }
}

@Component({
  selector: 'page-asset-register-freetable-form',
  imports: [FreeTableForm],
  template: `<free-table-form />`,
})
export class AssetRegisterFreetableFormPage {}
