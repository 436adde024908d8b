/*
 * Checks the planning side in the browser: a supervisor releases a work order from a maintenance
 * plan and pages through a plan's history, and another user takes a calibration from its return
 * into the archive. Each test signs in afresh and starts from a tile under Assets. The calibration
 * test also has the server refuse once, to see that the form stays usable afterwards.
 */
import type { Page } from '@playwright/test';
import { answerAlert, equip, expect, openTile, signIn, test } from './support';

/**
 * Lower screens keep their Back buttons, so the last one belongs to the screen on top.
 */
const back = (page: Page) => page.getByRole('button', { name: 'Back' }).last().click();

test.describe('a supervisor', () => {
  test.use({ user: 'ida@nord.example' });

  test('finds a plan, releases it at a date, and opens the new work order', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openTile(page, 'Maintenance Plans', 'Assets');
    const list = page.locator('page-eng-mp-list');
    // Typed in lower case and with the slash, this still has to find PM/2-07.
    await list.locator('input[type=search]').fill('pm/2');
    await list.getByText('PM/2-07 Legionella').click();

    const plan = page.locator('page-eng-mp');
    await plan.getByRole('button', { name: 'Release work order' }).click();
    // Confirms the release with the date as the dialog offers it.
    await page.locator('page-eng-mp-release').getByRole('button', { name: 'OK' }).click();
    await expect(page.getByText(/Work order \d+ created/)).toBeVisible();
    const released = plan.locator('ion-item', { hasText: 'Legionella' });
    // The test does not scroll here, so the plan itself has to bring the new order into view, with
    // at least nine tenths of its row showing.
    await expect(released).toBeInViewport({ ratio: 0.9 });
    await released.click();
    const order = page.locator('page-wo-execute');
    await expect(order.getByRole('heading', { level: 1 })).toContainText('Legionella');
    // Going back from the order must lead to the plan, not to the list or the tiles.
    await back(page);
    await expect(plan.getByRole('button', { name: 'Release work order' })).toBeVisible();
  });

  test('pages through what came of a plan', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openTile(page, 'Maintenance Plans', 'Assets');
    await page.locator('page-eng-mp-list').getByText('MP-101 Weekly').click();
    await page.locator('page-eng-mp').getByRole('button', { name: 'History' }).click();
    const history = page.locator('page-eng-mp-history');
    await expect(history.getByText('9005 Weekly inspection')).toBeVisible();
    // Goes down in two stages, because later rows may be loaded only when the end of the list
    // comes near; a single look at the start would not show that paging works.
    await history.getByText('9214 Weekly inspection').scrollIntoViewIfNeeded();
    await history.getByText('9226 Weekly inspection').scrollIntoViewIfNeeded();
    await history.getByText('9226 Weekly inspection').click();
    await expect(page.locator('page-wo-history').getByText('Weekly inspection').first()).toBeVisible();
  });
});

test.describe('who looks after the instruments', () => {
  // The refusal further down is intended, so its 409 may appear among the errors.
  test.use({ user: 'theo@nord.example', allowedErrors: [/409/] });

  test('takes a calibration from its return into the archive', async ({ page, demo }) => {
    // The device is prepared before signing in, since the test takes a photo later on.
    await equip(page);
    await signIn(page, demo.user);
    await openTile(page, 'Calibrations', 'Assets');
    const list = page.locator('page-eng-calibrations-list');
    await list.locator('ion-segment-button', { hasText: 'To be Calibrated' }).click();
    await list.getByText('3104 M 119').click();

    const form = page.locator('page-eng-calibrations-create');
    // Looks among the chips, because the word also names the button that leaves the screen.
    await form.locator('.chips').getByText('Back', { exact: true }).click();
    await form.getByRole('button', { name: 'Qualified', exact: true }).click();
    await form.getByLabel('Certificate Number').fill('K-77');
    // The calibration is saved before records are added to it.
    await form.getByRole('button', { name: 'Save' }).click();
    await form.getByRole('button', { name: 'Add records' }).click();
    const record = page.locator('page-eng-calibrations-details');
    await expect(record.getByLabel('Value Applied')).toBeFocused();
    await record.getByLabel('Value Applied').fill('6');
    await record.getByLabel('Value Read').fill('6.1');
    await record.getByRole('button', { name: 'Save' }).click();
    await expect(form.getByText('6.1 bar')).toBeVisible();
    // The record is removed again, so the deletion is covered too and the archive step starts
    // without it.
    await form.getByRole('button', { name: 'Options' }).click();
    await form.getByText('Delete', { exact: true }).click();
    await expect(form.getByText('6.1 bar')).toHaveCount(0);
    await form.getByRole('button', { name: 'Take a photo' }).click();
    // The name is asked for after the photo is taken, and the extension is added to it:
    // Certificate becomes Certificate.jpg.
    await page.locator('ion-alert input').fill('Certificate');
    await answerAlert(page, 'OK', 'New attachment');
    await expect(form.getByText('Certificate.jpg')).toBeVisible();

    // Archiving sends a DELETE. It is refused a single time, so the first attempt shows the
    // message and the second goes through.
    await demo.rules({
      match: 'DELETE A/assets/calibrations',
      refuse: { code: 409, message: 'Not signed yet.' },
      times: 1,
    });
    await form.getByRole('button', { name: 'Archive' }).click();
    await answerAlert(page, 'OK', 'Archive this calibration');
    await answerAlert(page, 'Close', 'Not signed yet.');
    // The number is changed without pressing Save, so archiving has to take the change along; K-78
    // is looked for afterwards.
    await form.getByLabel('Certificate Number').fill('K-78');
    await form.getByRole('button', { name: 'Archive' }).click();
    await answerAlert(page, 'OK', 'Archive this calibration');
    await expect(form.getByText('8. Archived')).toBeVisible();
    // An archived calibration offers no more actions, so the footer with its buttons is gone.
    await expect(form.locator('ion-footer')).toHaveCount(0);
    await expect(form.getByText('K-78')).toBeVisible();
    await back(page);
    // Waiting for a neighbour first shows that the list is filled; on an empty list the missing
    // 3104 would prove nothing.
    await expect(list.getByText('3101')).toBeVisible();
    await expect(list.getByText('3104')).toBeHidden();
  });
});
