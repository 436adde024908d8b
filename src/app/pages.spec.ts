import { reflectComponentType } from '@angular/core';
import type { PageRow } from '../providers/navigation/page-registry';
import { pages } from './pages';

/** LoginPage → login, ModalImageViewer64Page → modal-image-viewer64, SpecialPage_1Page → special-page-1. */
const segmentOf = (name: string) =>
  name
    .replace(/Page$/, '')
    .replace('_', '-')
    .replace(/(?<=[^-])(?=[A-Z])/g, '-')
    .toLowerCase();

describe('pages', () => {
  it('have 176 names, each with a path of its own', () => {
    const segments = Object.keys(pages).map(segmentOf);
    expect(segments).toHaveLength(176);
    expect(new Set(segments).size).toBe(176);
    expect(segments).toEqual(expect.arrayContaining(['chat2-list', 'modal-image-viewer64', 'special-page-1']));
  });

  it('are made of the class and the element that their name says', { timeout: 60_000 }, async () => {
    const check = async ([name, { load }]: [string, PageRow]) => {
      const { selector, type } = reflectComponentType(await load())!;
      expect([type.name.replace(/^_/, ''), selector]).toEqual([name, `page-${segmentOf(name)}`]);
    };
    await Promise.all(Object.entries(pages).map(check));
  });
});
