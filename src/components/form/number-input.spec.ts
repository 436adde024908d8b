import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { IonInput } from '@ionic/angular/ion-input';
import { DeviceInfo } from '../../platform/device-info';
import { Action } from '../../providers/action';
import { DialogProvider } from '../../providers/dialog-provider';
import { Draft } from '../../providers/draft';
import { LanguageProvider } from '../../providers/language-provider';
import { renderPage } from '../../testing/render-page';
import { NumberInput } from './number-input';

@Component({
  imports: [IonInput, NumberInput],
  template: `
    <ion-input signed [(number)]="draft.value.price" (numberEntered)="entered.push($event)" />
    <ion-input [number]="30" />
  `,
})
class Form {
  readonly draft = new Draft<{ price: string | number | null }>({ price: '1234.50' });
  readonly entered: string[] = [];
  readonly saving = new Action();
}

describe('NumberInput', () => {
  function open(language = 'de') {
    TestBed.inject(LanguageProvider).current = language;
    const toast = vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
    const fixture = renderPage(Form);
    const [field, savedOnLeaving] = (fixture.nativeElement as HTMLElement).querySelectorAll('ion-input');
    const enter = (value: string, into = field) => {
      into.value = value;
      for (const event of ['ionInput', 'ionChange', 'ionBlur']) {
        into.dispatchEvent(new CustomEvent(event, { detail: { value } }));
        fixture.detectChanges();
      }
    };
    return { form: fixture.componentInstance, fixture, field, savedOnLeaving, enter, toast };
  }

  it('writes a number as the user does, which is no change', () => {
    const { form, field, enter, fixture } = open();
    expect([field.value, form.draft.changed]).toEqual(['1234,50', false]);
    enter('41.265');
    expect([field.value, form.draft.value.price]).toEqual(['41265', 41265]);
    form.draft.load({ price: 2.5 });
    fixture.changeDetectorRef.markForCheck();
    fixture.detectChanges();
    expect(field.value).toBe('2,5');
    expect(form.entered).toEqual(['41265']);
  });

  it('keeps the text also where the form takes the value only in the end', () => {
    const { savedOnLeaving, enter } = open();
    enter('12-', savedOnLeaving);
    expect(savedOnLeaving.value).toBe('12-');
    enter('1.250,5', savedOnLeaving);
    expect(savedOnLeaving.value).toBe('1250,5');
  });

  it('has a key for the sign on an iPhone, which takes effect without any other', async () => {
    TestBed.overrideProvider(DeviceInfo, { useValue: { isIos: true } });
    const { form, field, fixture } = open();
    document.body.append(fixture.nativeElement);
    const input = await field.getInputElement();
    field.querySelector<HTMLElement>('.sign-key')!.click();
    await vi.waitFor(() => expect(form.draft.value.price).toBe(-1234.5));
    input.blur();
    expect(form.entered).toEqual(['-1234.5']);
  });

  it('keeps what is no number, says so, and lets nothing be saved until it is mended', async () => {
    const { form, fixture, field, enter, toast } = open();
    const save = vi.fn(async () => undefined);
    enter('12-');
    expect([field.value, field.errorText, field.className]).toEqual([
      '12-',
      'NOT_A_NUMBER',
      expect.stringContaining('ion-invalid'),
    ]);
    expect([form.draft.changed, form.entered]).toEqual([true, []]);
    await form.saving.run(save);
    expect(save).not.toHaveBeenCalled();
    expect(toast).toHaveBeenCalledWith('NOT_A_NUMBER');

    enter('12');
    expect(field.errorText).toBeUndefined();
    await form.saving.run(save);
    enter('1,2,3');
    fixture.destroy();
    await form.saving.run(save);
    expect(save).toHaveBeenCalledTimes(2);
  });
});
