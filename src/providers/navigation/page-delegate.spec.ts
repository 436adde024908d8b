import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Navigation } from './navigation';
import { OpenPage } from './open-page';
import { PageDelegate } from './page-delegate';

const entered = vi.fn();

@Component({ template: '' })
class Form {
  ionViewDidEnter = entered;
}

it("tells a modal's first screen that it has come in only when it shows, so that it can take the focus", async () => {
  let show: () => void = () => undefined;
  TestBed.inject(Navigation).presented = new Promise((resolve) => (show = resolve));
  const page = new OpenPage('LoginPage', {}, false);
  const element = await TestBed.inject(PageDelegate).attachViewToDom(document.body, Form, page);
  element.dispatchEvent(new CustomEvent('ionViewDidEnter'));
  await Promise.resolve();
  expect(entered).not.toHaveBeenCalled();
  show();
  await vi.waitFor(() => expect(entered).toHaveBeenCalledOnce());
});
