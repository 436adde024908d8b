/*
 * Walks storekeepers through the stock screens: a spare part is added with pictures and found
 * again by its label, and the catalogue of articles is tried once with a failed load and once on
 * the way to a part. Within a test the steps build on each other, while each test gets a demo
 * server of its own. Locators such as `form` and `view` are looked up at each use, so they serve
 * again when a screen reopens. The empty type import brings in Ionic's global element types, which
 * `HTMLIonContentElement` needs.
 */
import type {} from '@ionic/core';
import { openStockTile } from './documents';
import { answerAlert, equip, expect, signIn, test } from './support';

test.describe('a storekeeper', () => {
  test.use({ user: 'E123' });

  test('adds a spare part with its pictures, and finds it by its label', async ({ page, context, demo }) => {
    // Has to come before `signIn`, because init scripts run only in pages loaded afterwards. The
    // label has blanks around it, yet must lead to the part saved as `RZ/1#2`; slash and hash also
    // have a meaning in URLs.
    await equip(context, ' RZ/1#2 ');
    await signIn(page, demo.user);
    await openStockTile(page, 'Spare parts');
    const list = page.locator('page-stock-spare-parts-list');
    await list.getByRole('button', { name: 'Add' }).click();

    const form = page.locator('page-stock-spare-parts-create');
    await form.getByLabel('Spare part code').fill('HY-1042');
    await form.getByLabel('Spare Part Name').fill('Guard with hinge');
    await expect(form.getByText('This code already exists!')).toBeVisible();
    // Only the taken code is replaced. The name typed before must survive, since the part is later
    // found as "Guard with hinge".
    await form.getByLabel('Spare part code').fill('RZ/1#2');
    await form.getByText('Stock location').click();
    await page.locator('page-modal-search-stock').getByText('Casting hall cage').click();
    await form.getByRole('button', { name: 'Save' }).click();
    await answerAlert(page, 'OK');
    await expect(form.getByText('Spare part RZ/1#2')).toBeVisible();

    await form.getByRole('button', { name: 'New picture' }).click();
    // The screen scrolls down to the new picture.
    await expect(form.locator('picture-upload img').last()).toBeInViewport({ ratio: 0.95 });
    await form.getByRole('button', { name: 'Take a photo' }).click();
    await page.locator('ion-alert input').fill('Hinge 3/4');
    await answerAlert(page, 'OK');
    // The slash of the typed name comes back as an underscore: "Hinge 3/4" becomes "Hinge
    // 3_4.jpg".
    await expect(form.getByText('Hinge 3_4.jpg', { exact: true })).toBeVisible();
    await page.getByRole('button', { name: 'Back' }).last().click();

    await list.getByRole('button', { name: 'Scan' }).click();
    const view = page.locator('page-stock-spare-parts');
    await expect(view.getByText('Guard with hinge')).toBeVisible();
    await expect(view.getByText('Hinge 3_4.jpg')).toBeVisible();
    await expect(view.getByRole('button', { name: 'Picture' })).toBeVisible();

    await view.getByRole('button', { name: 'Edit' }).click();
    await form.getByLabel('Spare Part Name').fill('Guard');
    await page.getByRole('button', { name: 'Back' }).last().click();
    // Leaving with a changed name raises a question, and OK drops the change: the view must still
    // say "Guard with hinge", not "Guard".
    await answerAlert(page, 'OK');
    await expect(view.getByText('Guard with hinge')).toBeVisible();
    await view.getByRole('button', { name: 'Edit' }).click();
    await form.getByLabel('Spare Part Name').fill('Guard without hinge');
    await form.getByRole('button', { name: 'Save modifications' }).click();
    // The old name does not contain this text, so a view that was not refreshed cannot pass.
    await expect(view.getByText('Guard without hinge')).toBeVisible();
  });
});

test.describe('the catalogue', () => {
  // The browser logs a failed load as a console error, and the `noPageErrors` fixture would fail
  // the test without this entry.
  test.use({ user: 'E102', allowedErrors: [/503/] });

  test('takes a new article where one could not be loaded', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openStockTile(page, 'Catalogue of articles');
    // Set after the list has loaded and before the click that asks for the article. It counts for
    // one request, so the article can load once the form is cancelled.
    await demo.rules({ match: 'GET M/stock/articles/EL-62', times: 1, status: 503 });
    await page.getByText('EL-62 Light barrier').click();
    const view = page.locator('page-stock-template-view');
    await view.getByRole('button', { name: 'Add' }).click();
    const form = page.locator('page-stock-template-create');
    // The form must start empty and hold nothing of the article that failed to load.
    await expect(form.getByLabel('Spare Part Name')).toHaveValue('');
    await form.getByLabel('Spare Part Name').fill('Light grid');
    await form.getByRole('button', { name: 'Save' }).click();
    await answerAlert(page, 'OK', 'successfully created');
    await expect(form.getByText(/^AR-/)).toBeVisible();
    await form.getByRole('button', { name: 'Cancel' }).click();
    await expect(view.getByText('Light barrier')).toBeVisible();
    await expect(view.getByRole('button', { name: 'Edit' })).toBeVisible();
  });

  test('leads from an article to its parts, whose pictures lie under the header', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openStockTile(page, 'Catalogue of articles');
    await page.getByText('EL-62 Light barrier').click();
    const view = page.locator('page-stock-template-view');
    await expect(view.getByText('MAIN Main store')).toBeVisible();
    await view.getByRole('button', { name: 'Edit' }).click();
    const form = page.locator('page-stock-template-create');
    await form.getByLabel('Unit').fill('box');
    await form.getByLabel('Spare Part Name').fill('Light curtain');
    await form.getByRole('button', { name: 'Save modifications' }).click();
    await expect(view.getByText('Light curtain')).toBeVisible();
    await view.getByText('EL-6200').click();

    const part = page.locator('page-stock-spare-parts');
    // A part has a name of its own: renaming the article to "Light curtain" leaves it alone.
    await expect(part.getByText('Light barrier with reflector')).toBeVisible();
    const toolbar = part.locator('ion-toolbar').first();
    // Reads the alpha of the toolbar's background, which lies in the shadow root. `rgba(0, 0, 0,
    // 0.5)` gives 0.5; an opaque colour is reported as `rgb(...)`, does not match and counts as 1.
    const opacity = () =>
      toolbar.evaluate((bar) => {
        const colour = getComputedStyle(bar.shadowRoot!.querySelector('.toolbar-background')!).backgroundColor;
        return Number(/rgba\(.*, ([\d.]+)\)/.exec(colour)?.[1] ?? 1);
      });
    await expect.poll(opacity).toBe(0);
    await part.locator('ion-content').evaluate((content: HTMLIonContentElement) => content.scrollToPoint(0, 50));
    // One digit of precision accepts a difference below 0.05, so 50 pixels of scrolling must give
    // between 0.45 and 0.55.
    await expect.poll(opacity).toBeCloseTo(0.5, 1);
  });
});
