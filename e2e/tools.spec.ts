/*
 * Takes tools out of stock, brings them back and books them, each time up to the point where the
 * server objects. The first journey issues a scanned tool, checks it through a second person's
 * session, tries to issue it again and returns it. The second makes the same booking twice, reads
 * who is in the way and deletes the first one. Refused forms stay open and have to be left by
 * confirming that the entries are dropped.
 */
import { openStockTile } from './documents';
import { answerAlert, expect, signIn, test } from './support';

const back = 'Back';

test.describe('a storekeeper', () => {
  // Refused requests appear as errors in the browser's console; those with 409 are expected, as
  // the second issue is meant to be turned down.
  test.use({ user: 'emil@nord.example', allowedErrors: [/409/] });

  test('scans a tool, issues it for a work order, and everybody sees that it is out', async ({
    page,
    browser,
    baseURL,
    demo,
  }) => {
    await page.addInitScript(() => Object.assign(window, { deviceStandIn: { scanner: () => ' TL/15 A ' } }));
    await signIn(page, demo.user);
    await openStockTile(page, 'Tools');
    const list = page.locator('page-stock-tools-list');
    // Seeing this tool first gives its later absence a meaning: the scan has filtered the list,
    // which was not merely still loading.
    await expect(list.getByText('TL-001')).toBeVisible();
    await list.getByRole('button', { name: 'Scan' }).click();
    await expect(list.getByText('TL-001')).toBeHidden();
    await list.getByText('Riveting tool').click();

    const view = page.locator('page-stock-tools-view');
    await view.getByRole('button', { name: 'Issue tool' }).click();
    const issue = page.locator('page-stock-tools-issue');
    // Looked up in the footer, so that the button of the same name on the tool's view is not
    // pressed instead.
    const send = issue.locator('ion-footer').getByRole('button', { name: 'Issue tool' });
    await expect(send).toBeDisabled();
    await issue.getByText('Requester').click();
    await page.locator('page-modal-search-employee').getByText('Jonas Weber').click();
    await issue.getByText('Work order').click();
    await page.locator('page-modal-search-wo').getByText('4001 Oil drips').click();
    await send.click();
    await expect(view.getByText('E101 Jonas Weber')).toBeVisible();

    // A page made from the browser has its own context and thus its own login; `baseURL` leads it
    // to the same demo server. Closing the page closes that context too.
    const other = await browser.newPage({ baseURL });
    await signIn(other, 'ivo@nord.example');
    await openStockTile(other, 'Tools');
    await other.locator('ion-segment-button', { hasText: 'Issued' }).click();
    await other.locator('page-stock-tools-list').getByText('Riveting tool').click();
    await expect(other.locator('page-stock-tools-view').getByText('4001 Oil drips')).toBeVisible();
    await other.close();

    // The tool is already out, so this repeats the whole form to provoke the refusal.
    await view.getByRole('button', { name: 'Issue tool' }).click();
    await issue.getByText('Requester').click();
    await page.locator('page-modal-search-employee').getByText('Jonas Weber').click();
    await issue.getByText('Work order').click();
    await page.locator('page-modal-search-wo').getByText('4001 Oil drips').click();
    await send.click();
    await answerAlert(page, 'OK', 'already issued');
    await issue.getByRole('button', { name: 'Close' }).click();
    await answerAlert(page, 'OK', 'Not saved data will lost');

    await view.getByRole('button', { name: 'Return tool' }).click();
    const returned = page.locator('page-stock-tools-return');
    await returned.getByText('Requester').click();
    await page.locator('page-modal-search-employee').getByText('Jonas Weber').click();
    await returned.locator('ion-footer').getByRole('button', { name: 'Return tool' }).click();
    await expect(view.getByRole('img', { name: 'In stock' })).toBeVisible();
    await page.getByRole('button', { name: back }).last().click();
    // The locator must match exactly one image, so the list still has to be narrowed to the
    // scanned tool.
    await expect(list.getByRole('img', { name: 'In stock' })).toBeVisible();
  });
});

test.describe('a second storekeeper', () => {
  test.use({ user: 'paula@nord.example', allowedErrors: [/409/] });

  test('is told which booking is in the way', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openStockTile(page, 'Tools');
    await page.locator('page-stock-tools-list').getByText('Chain hoist 3 t').click();
    await page.locator('page-stock-tools-view').getByText('Bookings').click();
    const bookings = page.locator('page-stock-tools-bookings');
    const form = page.locator('page-stock-tools-bookings-edit');
    const save = form.getByRole('button', { name: 'Save' });

    // Accepts whatever time the picker proposes for start and end. Two calls in a row therefore
    // ask for overlapping times, which the test relies on.
    const book = async () => {
      await bookings.getByRole('button', { name: 'Add' }).click();
      await expect(save).toBeDisabled();
      for (const field of ['Start time', 'End time']) {
        await form.getByText(field).click();
        const picker = page.locator('page-eng-mp-release');
        await picker.getByRole('button', { name: 'OK' }).click();
        // Both fields use the same picker, so the first must be gone before the second is opened.
        await expect(picker).toBeHidden();
      }
      await save.click();
    };
    await book();
    // The first booking has to be in the list before the second is tried, or there might be
    // nothing to overlap with.
    await expect(bookings.getByText('Paula Ritter')).toHaveCount(1);
    await book();
    // `[^]*` also runs across line breaks, which a dot would not; the message must name the holder
    // by code and name.
    await answerAlert(page, 'Close', /overlapping[^]*E\d+ Paula Ritter/);
    await expect(save).toBeEnabled();
    await form.getByRole('button', { name: back }).click();
    await answerAlert(page, 'OK', 'Not saved data will lost');

    await bookings.getByText('Paula Ritter').click();
    await form.getByRole('button', { name: 'Delete' }).click();
    await answerAlert(page, 'OK', 'Are you sure');
    // Waiting for the notice first matters, since a count of 0 would also hold while the list is
    // still being filled.
    await expect(bookings.locator('.notice')).toBeVisible();
    await expect(bookings.getByText('Paula Ritter')).toHaveCount(0);
  });
});
