import { Component, inject, input, OnInit } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { BasicCodeEntry } from '../../../providers/records/basic-data';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import type { FailureCodePick } from './failure-levels';
import { FailureList } from './failure-list';

/** The whole screen of a failure-analysis picker; it closes with {id, code, name}, which "Clear" leaves empty. */
@Component({
  selector: 'failure-picker',
  imports: [SCREEN_PARTS],
  template: `
    <page-header [heading]="failures().title">
      <ion-button (click)="clear()">{{ 'CLEAR' | translate }}</ion-button>
    </page-header>
    <paged-list noRefresh [noSearch]="!failures().isSearched">
      <ng-container *listRow="let group of failures().categories">
        @let isShown = failures().isGroupShown(group);
        @if (group.heading) {
          <ion-item
            button
            class="heading"
            [detail]="false"
            [attr.aria-expanded]="isShown"
            (click)="failures().toggleGroup(group)"
          >
            <ion-label>{{ group.heading }}</ion-label>
            <ion-icon slot="end" [name]="isShown ? 'chevron-down' : 'chevron-forward'" aria-hidden="true" />
          </ion-item>
        }
        @if (isShown) {
          @for (entry of group.entries; track entry) {
            <ion-item button [detail]="false" (click)="setFMode(entry)">
              <ion-label>{{ entry.code }} {{ entry.name }}</ion-label>
            </ion-item>
          }
        }
      </ng-container>
    </paged-list>
  `,
  styles: `
    :host {
      display: contents;
    }

    .heading {
      --background: var(--ion-color-light);
      font-weight: 600;
    }
  `,
})
export class FailurePicker implements OnInit {
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);

  readonly failures = input.required<FailureList>();

  ngOnInit(): void {
    void this.failures().open();
  }

  setFMode({ id, code, name }: BasicCodeEntry): void {
    this.close({ id, code, name });
  }

  clear(): void {
    this.close({ id: '', code: null, name: null });
  }

  private close(result: FailureCodePick): void {
    void this.navigation.closePage<'ModalFailureModePage'>(this.page.instance ?? this, result);
  }
}
