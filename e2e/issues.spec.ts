/*
 * Takes a stock issue from its creation to validation or refusal, as storekeepers do it.
 * `createIssue` makes the empty document, and the tests then fill it by scanner or from a work
 * order. Later steps use `demo.rules` to lose or refuse requests and `demo.clear` to end that, so
 * that the same action can be repeated and its outcome compared.
 */
import type { Page } from '@playwright/test';
import { loseAnswer, openStockTile, readLabels } from './documents';
import { answerAlert, expect, scribble, signIn, test } from './support';

const issue = (page: Page) => page.locator('page-stock-issues-create');

/**
 * Needs a signed-in page with the Stock tab. It returns once the title carries a number, and only
 * then do the callers add lines.
 */
async function createIssue(page: Page, requester: string, order: string) {
  await openStockTile(page, 'Issues');
  await page.locator('page-stock-issues-list').getByRole('button', { name: 'Add' }).click();
  await issue(page).locator('picker-row', { hasText: 'Requester' }).click();
  await page.locator('page-modal-search-employee').getByText(requester).last().click();
  await issue(page).locator('picker-row', { hasText: 'Work order' }).click();
  // Several rows may contain the order's number, and a click needs exactly one, hence `first()`.
  await page.locator('page-modal-search-wo ion-item', { hasText: order }).first().click();
  await issue(page).getByRole('button', { name: 'Save issue' }).click();
  await expect(issue(page).getByText(/^Issue \d+$/)).toBeVisible();
}

test.describe('a storekeeper with a queue at the counter', () => {
  test.use({ user: 'E137' });

  test('issues ten parts by scanner, touching nothing but the number keys', async ({ page, demo }) => {
    const codes = ['HY-1107', 'BE-4205', 'BE-4312', 'BL-5001', 'EL-6010', 'EL-6122', 'HY-1210', 'BL-5010', 'FI-3010'];
    // Must come before the sign-in, because an init script only takes effect when a page loads
    // afterwards.
    await readLabels(page, ...codes, 'HY-2001');
    await signIn(page, demo.user);
    await createIssue(page, 'Jonas Weber', '4003');
    await issue(page).getByRole('button', { name: 'Add a spare part' }).click();
    const line = page.locator('page-stock-issues-sp');
    // Scan is tapped only this once. After that, Enter has to save the line and bring up the next
    // label.
    await line.locator('ion-footer').getByRole('button', { name: 'Scan' }).click();
    for (const code of [...codes, 'HY-2001']) {
      await expect(line.locator('spare-part-chooser')).toContainText(code);
      // The keys go to whatever has the focus, so typing must wait until the quantity has it.
      await expect(line.getByLabel('Issued Quantity')).toBeFocused();
      // The 250 of HY-2001 is split into lines of 200 l and 50 l, so ten labels make 9 + 2 = 11
      // lines.
      await page.keyboard.type(code === 'HY-2001' ? '250' : '1');
      await page.keyboard.press('Enter');
    }
    // The oil leaves in two drums.
    await expect(line.locator('ion-list').last().locator('ion-item')).toHaveCount(11);
    await line.getByRole('button', { name: 'Close' }).click();
    await expect(issue(page).locator('document-lines ion-item-sliding')).toHaveCount(11);
    await expect(issue(page).locator('document-lines')).toContainText('200 l');

    // More than there is: the alert comes before anything is sent, and a dropped change is gone.
    const oil = issue(page).locator('document-lines ion-item', { hasText: '50 l' });
    await oil.click();
    await line.getByLabel('Issued Quantity').fill('9000');
    await line.getByRole('button', { name: 'Save modifications' }).click();
    await answerAlert(page, 'Close', 'over the current quantity');
    // Counted after the alert was answered, when a change sent in spite of it would be on record.
    expect(await demo.requests('PUT', '/details/')).toHaveLength(0);
    await line.getByRole('button', { name: 'Close' }).click();
    await answerAlert(page, 'OK', 'Not saved data');
    // The line still reads 50 l, so the 9000 was dropped with the form.
    await expect(oil).toBeVisible();
  });
});

test.describe('a storekeeper who issues to a work order', () => {
  test.use({ user: 'E138' });

  test('takes its planned parts over, has them approved, and signs for them', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await createIssue(page, 'Jonas Weber', '4001');
    await issue(page).getByText('Browse spare parts').click();
    const planned = page.locator('page-stock-issues-sp-wo');
    // The planned part is ticked from the start, and the button below counts it as (1).
    await expect(planned.getByRole('checkbox', { checked: true })).toHaveCount(1);
    // The server adds the part but its answer is lost once. Sending the same again blindly would
    // give two lines; one is expected.
    await demo.rules(loseAnswer('POST M/stock/issues'));
    await planned.getByRole('button', { name: 'Insert Spare Part (1)' }).click();
    const line = issue(page).locator('document-lines ion-item-sliding');
    await expect(line).toHaveCount(1);
    await demo.clear();

    await issue(page).getByText('Pre-submit', { exact: true }).click();
    // The same list of people serves both submissions, first for approval and later for
    // validation.
    const approvers = page.locator('page-stock-issues-submit');
    await approvers.getByText('Wei Zhang').click();
    await expect(issue(page).getByText('1. Pre-submitted')).toBeVisible();
    await issue(page).getByText('Pre-validate', { exact: true }).click();
    // Who validates is asked at once; without an answer the issue stays approved, and can be submitted later.
    await approvers.getByRole('button', { name: 'Close' }).click();
    await expect(issue(page).getByText('2. Pre-approved')).toBeVisible();
    await issue(page).getByText('Submit', { exact: true }).click();
    await approvers.getByText('Ole Jensen').click();
    await expect(issue(page).getByText('5. Submitted')).toBeVisible();

    const pad = issue(page).locator('signature-pad canvas');
    await scribble(pad);
    const ink = () =>
      pad.evaluate((canvas: HTMLCanvasElement) => {
        const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
        // Image data has four bytes per pixel, the last being opacity, so positions 3, 7, 11 and
        // so on are tested. The result is the number of pixels with ink.
        return data.filter((value, at) => at % 4 === 3 && value > 0).length;
      });
    // Taken before the first validation, as the measure for the signature that comes back later.
    const drawn = await ink();
    const validate = issue(page).getByRole('button', { name: 'Validation' });
    // The network goes during the validation, and with it the document; it comes back as it was signed.
    await demo.rules({ match: 'PATCH M/stock/issues', delay: 1_000, drop: true });
    await validate.click();
    await answerAlert(page, 'OK', 'Are you sure to valid?');
    // Waits until the PATCH has arrived, then makes reading fail too. The delay of a second leaves
    // time for that before the connection drops.
    await expect.poll(() => demo.requests('PATCH', 'mobile/api/v1/stock/issues')).toHaveLength(1);
    await demo.rules({ match: 'GET M/stock/issues', drop: true });
    const retry = issue(page).getByRole('button', { name: 'Retry' });
    await expect(retry).toBeVisible();
    await demo.clear();
    await retry.click();
    // The same number of inked pixels means the signature was drawn again in full. It's polled
    // because the document loads first.
    await expect.poll(ink).toBe(drawn);

    // Refuses just once, so the attempt after the alert goes through. The server's own message
    // must reach the user.
    await demo.rules({ match: 'PATCH M/stock/issues', times: 1, refuse: { code: 409, message: 'Only 0 pc are left' } });
    await validate.click();
    await answerAlert(page, 'OK', 'Are you sure to valid?');
    await answerAlert(page, 'Close', 'Only 0 pc are left');
    // The signature is still there.
    await validate.click();
    await answerAlert(page, 'OK', 'Are you sure to valid?');
    await expect(issue(page).getByText('6. Validated')).toBeVisible();
    await expect(issue(page).locator('document-signature img')).toBeVisible();
    // The second PATCH on record was sent after the document came back, so it proves that the
    // restored signature goes out as a picture.
    const [, sent] = await demo.requests('PATCH', '/stock/issues');
    expect((sent!.body as { data_URI: string }).data_URI).toMatch(/^data:image\/png/);

    // The work order has its part; its issues are one tap away.
    await issue(page).getByText('Work order 4001').click();
    const order = page.locator('page-wo-execute');
    await order.getByRole('button', { name: /^Spare parts/ }).click();
    // Something other than zero has been taken, of the one planned.
    await expect(order.locator('ion-item', { hasText: 'HY-1042' })).toContainText(/[1-9] \/ 1/);
    await order.locator('ion-item', { hasText: 'Issues' }).click();
    // The list opened from the tile may still lie underneath; the last one is the list opened from
    // the work order.
    await expect(page.locator('page-stock-issues-list').last().locator('ion-item').first()).toContainText('4001');
  });

  test('declines an issue, and keeps the reason until the server has it', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openStockTile(page, 'Issues');
    // Found by its number, so the same locator serves again at the end, when the status has
    // changed.
    const row = page.locator('page-stock-issues-list ion-item', { hasText: '7103' });
    await row.click();
    await demo.rules({ match: 'PUT M/stock/issues', drop: true });
    const decline = issue(page).getByText('Decline', { exact: true });
    await decline.click();
    await page.locator('ion-alert input').fill('Wrong asset');
    await answerAlert(page, 'Save', 'reason');
    await expect(page.locator('ion-toast', { hasText: 'not connected' })).toBeVisible();
    // The decline didn't arrive, so the document must not show it as done.
    await expect(issue(page).getByText('5. Submitted')).toBeVisible();
    await demo.clear();
    await decline.click();
    // The question opens again with the reason already filled in, so nobody has to type it twice.
    await expect(page.locator('ion-alert input')).toHaveValue('Wrong asset');
    await answerAlert(page, 'Save', 'reason');
    await expect(issue(page).getByText('9. Cancelled')).toBeVisible();
    await expect(issue(page).getByText('Wrong asset')).toBeVisible();
    await page.getByRole('button', { name: 'Back' }).last().click();
    // Back in the list, the row must show the new status as well.
    await expect(row).toContainText('9. Cancelled');
  });
});
