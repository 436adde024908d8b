import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { QuickPickerRow } from '../../../components/picker-row/quick-picker-row';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { typeFamilies } from './type-families';

const PICKERS = {
  type: 'ModalTypesPage',
  priority: 'ModalPrioritiesPage',
  speciality: 'ModalSpecialitiesPage',
} as const;

type Field = keyof typeof PICKERS;
type Codes = Record<`wo_${Field}_id`, number | null> & Partial<Record<`${Field}_code` | `${Field}_name`, string>>;

/** The type, priority or trade in the form of a work order, whose record takes the choice. */
@Component({
  selector: 'wo-code-row',
  imports: [QuickPickerRow],
  template: `
    @let order = wo();
    <quick-picker-row
      [label]="field().toUpperCase()"
      [picker]="PICKERS[field()]"
      [required]="field() === 'priority'"
      [groups]="quick() ? groups() : []"
      [chosen]="order[idField]"
      [code]="order[codeField]"
      [name]="order[nameField]"
      (picked)="setCode($event)"
    />
  `,
})
export class WorkOrderCodeRow {
  private readonly basic_data = inject(BasicDataProvider).basic_data;

  readonly wo = input.required<Codes>();
  readonly field = input.required<Field>();
  /** Offers the likely choices at once. */
  readonly quick = input(false, { transform: booleanAttribute });

  protected readonly PICKERS = PICKERS;
  protected readonly groups = computed(() =>
    typeFamilies(this.basic_data, this.field() === 'type' ? 'types' : 'priorities'),
  );

  protected get idField() {
    return `wo_${this.field()}_id` as const;
  }

  protected get codeField() {
    return `${this.field()}_code` as const;
  }

  protected get nameField() {
    return `${this.field()}_name` as const;
  }

  protected setCode({ id, code, name }: CodeName): void {
    Object.assign(this.wo(), { [this.idField]: id, [this.codeField]: code, [this.nameField]: name });
  }
}
