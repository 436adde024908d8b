import { Component } from '@angular/core';
import { PageName } from './pages';
import { PageStack } from './page-stack';

/** What a modal holds: a stack of its own, so that its screens can open others above them. */
@Component({
  selector: 'page-modal',
  imports: [PageStack],
  template: '<page-stack kind="modal" [first]="name" [params]="params" />',
})
export class PageModal {
  /** Both are set by the modal when it makes this component. */
  name!: PageName;
  params!: object;
}
