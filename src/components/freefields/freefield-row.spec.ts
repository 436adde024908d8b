import { TestBed } from '@angular/core/testing';
import type { FreefieldType } from '../../providers/records/basic-data';
import { FreefieldInput } from './freefield-input';
import { FreefieldRow } from './freefield-row';

describe('FreefieldRow', () => {
  function show(type: FreefieldType, inputs: Record<string, unknown> = {}) {
    const fixture = TestBed.createComponent(FreefieldRow);
    fixture.componentRef.setInput('field', { name: 'ff', description: 'Field', type });
    for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
    const told: string[] = [];
    fixture.componentInstance.valueChange.subscribe((value) => told.push(value));
    fixture.componentInstance.entered.subscribe((value) => told.push(`${value}!`));
    fixture.detectChanges();
    return { fixture, told, host: fixture.nativeElement as HTMLElement };
  }

  it.each<[FreefieldType, string, Record<string, boolean>]>([
    ['text', 'ion-textarea', {}],
    ['number', 'ion-input', {}],
    ['scan', 'ion-input', {}],
    ['scan', 'ion-item', { scanOnly: true }],
    ['date', 'ion-item', {}],
  ])('a field of the kind "%s" tells what is typed at once, and that the user is done', (type, control, inputs) => {
    const { host, told } = show(type, inputs);
    const field = host.querySelector(control)!;
    if (control === 'ion-item') return expect(host.querySelector('ion-input, ion-textarea')).toBeNull();
    field.dispatchEvent(new CustomEvent('ionInput', { detail: { value: '1' } }));
    field.dispatchEvent(new CustomEvent('ionInput', { detail: { value: '12' } }));
    expect(told).toEqual(['1', '12']);
    field.dispatchEvent(new CustomEvent('ionChange', { detail: { value: '12' } }));
    expect(told).toEqual(['1', '12', '12!']);
  });

  it('takes a chosen value as one that is done', async () => {
    vi.spyOn(TestBed.inject(FreefieldInput), 'ask').mockResolvedValue('2026-07-01');
    const { fixture, told } = show('date');
    await fixture.componentInstance.choose();
    expect(told).toEqual(['2026-07-01', '2026-07-01!']);
  });
});
