import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DeviceStorage } from '../../providers/device-storage';
import { LanguageProvider } from '../../providers/language-provider';
import { HelpComponent } from './help.component';

@Component({ imports: [HelpComponent], template: '<div class="ion-page"><help [number]="3" /></div>' })
class Host {}

describe('HelpComponent', () => {
  it('shows once on a device, and only where the app started in Chinese', async () => {
    // The test's own browser draws nothing.
    const showModal = vi.fn();
    HTMLDialogElement.prototype.showModal = showModal;
    vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(390);
    const language = TestBed.inject(LanguageProvider);
    const visit = async (stay = () => new Promise((resolve) => setTimeout(resolve, 600))) => {
      const page = TestBed.createComponent(Host);
      page.detectChanges();
      await stay();
      page.destroy();
    };

    language.default = 'en';
    await visit();
    expect(showModal).not.toHaveBeenCalled();

    language.default = 'cn';
    await visit(() => vi.waitFor(() => expect(showModal).toHaveBeenCalled()));
    await visit();
    expect(showModal).toHaveBeenCalledTimes(1);
    expect(await TestBed.inject(DeviceStorage).get('saw_help_3')).toBe('seen');
  });
});
