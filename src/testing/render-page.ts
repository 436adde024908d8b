import { Type } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { OpenPage } from '../providers/navigation/open-page';

let opened: OpenPage;

/** For the tests' providers: the screen being rendered. */
export const provideOpenPage = { provide: OpenPage, useFactory: () => opened };

/** A screen as its opener gets it, without the stack around it. */
export function renderPage<Page>(component: Type<Page>, params: object = {}): ComponentFixture<Page> {
  opened = new OpenPage('MenuMainPage', params, false);
  const fixture = TestBed.createComponent(component);
  fixture.detectChanges();
  return fixture;
}

/** All that the screen says now. */
export function textOf(fixture: ComponentFixture<unknown>): string {
  fixture.detectChanges();
  return (fixture.nativeElement as HTMLElement).textContent.replace(/\s+/g, ' ');
}

/** Taps the row, button or other element that holds the text. */
export function tap(fixture: ComponentFixture<unknown>, text: string, element = 'ion-item'): void {
  const found = [...(fixture.nativeElement as HTMLElement).querySelectorAll<HTMLElement>(element)];
  found.find(({ textContent }) => textContent.includes(text))!.click();
}
