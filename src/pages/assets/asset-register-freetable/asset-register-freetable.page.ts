import { Component, inject } from '@angular/core';
import { FreeTable } from '../../../components/free-tables/free-table';
import { FreeTableScreen } from '../../../components/free-tables/free-table-screen';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { API, codeInPath } from '../../../providers/server/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** The table's name and description, and the asset's code. */
    AssetRegisterFreetablePage: Opening<{ freetable: string; code: string; title: string }>;
  }
}

/** The rows of one of the tables that the site adds to its assets. */
@Component({
  selector: 'page-asset-register-freetable',
  imports: [FreeTableScreen],
  template: `
    <free-table-screen
      form="AssetRegisterFreetableFormPage"
      [table]="table"
      [heading]="params.title"
      [editable]="mayEdit"
    />
  `,
})
export class AssetRegisterFreetablePage {
  protected readonly params = pageParams<'AssetRegisterFreetablePage'>();
  readonly mayEdit = inject(AuthProvider).getUserRight(RIGHTS.assets) > 1;
  readonly table = new FreeTable(`${API}/assets/register`, codeInPath(this.params.code), this.params.freetable);
}
