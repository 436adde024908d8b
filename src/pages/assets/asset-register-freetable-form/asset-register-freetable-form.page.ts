import { Component, viewChild } from '@angular/core';
import { FreeTableForm, FreeTableFormParams } from '../../../components/free-tables/free-table-form';
import type { Direction } from '../../../providers/navigation/open-page';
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
export class AssetRegisterFreetableFormPage {
  private readonly form = viewChild.required(FreeTableForm);

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.form().canLeave(direction);
  }
}
