import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { hasMarkup, typedHtml, typedText } from '../providers/records/typed-text';
import { HtmlText } from './html-text';

@Component({ imports: [HtmlText], template: '<div [htmlText]="text"></div>' })
class Screen {
  text = '';
}

describe('HtmlText', () => {
  function shown(text: string): HTMLElement {
    const fixture = TestBed.createComponent(Screen);
    fixture.componentInstance.text = text;
    fixture.detectChanges();
    return (fixture.nativeElement as HTMLElement).querySelector<HTMLElement>('.html')!;
  }

  it.each([
    'Temperature <Tmin since 6:00, motor hot.\nDo NOT switch on: a > b & c',
    'write <b>bold</b>, &lt; and &amp;nbsp;',
    ' <!-- 5 bar </textarea> "quoted" ',
  ])('shows %j as it was typed, and gives it back for the next edit', (typed) => {
    const html = typedHtml(typed);
    const box = shown(html);
    for (const line of box.querySelectorAll('br')) line.replaceWith('\n');
    expect(box.textContent).toBe(typed);
    expect([hasMarkup(html), typedText(html)]).toEqual([false, typed]);
  });

  it.each([
    ['Temperature <Tmin since 6:00', 'Temperature &lt;Tmin since 6:00', false],
    ['below <b and <5, </x> <Tmin>', 'below &lt;b and &lt;5, &lt;/x&gt; &lt;Tmin&gt;', false],
    ['Valve&nbsp;G1\r\nLid', 'Valve&nbsp;G1<br>Lid', false],
    ['<p>Below <Tmin:\n<B>stop</B><br/></p>', '<p>Below &lt;Tmin:\n<b>stop</b><br></p>', true],
    ['<a href="/1.pdf">Plan</a><o:p></o:p>', '<a href="/1.pdf">Plan</a>', true],
    ['<img src="x" onerror="alert(1)">', '<img src="x">', true],
  ])('shows %j whole when it was stored like that', (stored, html, isFormatted) => {
    expect(shown(stored).innerHTML).toBe(html);
    expect(hasMarkup(stored)).toBe(isFormatted);
  });
});
