/*
 * Follows assets through their pages: a reading at a measuring point, a movement that someone else
 * accepts, the use of a mould, photos, and the tables and dates behind an asset. The scanner is
 * replaced by an init script, which works only in documents loaded later, so it has to be set
 * before `signIn`. Several tests cut the connection or keep back an answer with a route, and then
 * check that what was entered is there once and not overwritten. Where an answer is held, the
 * order of waiting, acting and letting go is what the test is about.
 */
import type { Page } from '@playwright/test';
import { answerAlert, equip, expect, hold, openTile, signIn, test } from './support';

/** What the scanner reads next. */
const label = (page: Page, text: string) =>
  page.addInitScript((code) => {
    // The code comes in as an argument because the function runs in the browser, where `text` from
    // the outer scope doesn't exist. Each scan on the page gives the same code, however often the
    // button is pressed.
    (window as { deviceStandIn?: object }).deviceStandIn = { scanner: () => code };
  }, text);

/**
 * Goes by the scanner, so the label set before sign-in decides which asset opens. The heading is
 * awaited so that callers start on a loaded page. What they get is a locator, which is looked up
 * anew at each use and so still works after other pages have lain over this one.
 */
async function openAsset(page: Page) {
  await openTile(page, 'Register', 'Assets');
  await page.getByRole('button', { name: 'Scan' }).click();
  const asset = page.locator('page-asset-register');
  await expect(asset.getByRole('heading', { level: 1 })).toBeVisible();
  return asset;
}

test.describe('at a measuring point', () => {
  // Going offline on purpose makes the browser report failed requests, those of the socket among
  // them.
  test.use({ allowedErrors: [/ERR_INTERNET_DISCONNECTED|socket\.io/] });

  test('a technician scans it, types the value and sees limit and curve; corrected, it is one reading', async ({
    page,
    context,
    demo,
  }) => {
    await label(page, 'CO-502-PRES');
    await signIn(page, demo.user);
    await openTile(page, 'Parameters', 'Assets');
    await page.getByRole('button', { name: 'Scan' }).click();
    const screen = page.locator('page-asset-parameter');
    const field = screen.getByRole('textbox', { name: 'Reading' });
    const save = screen.getByRole('button', { name: 'Save' });
    const figures = screen.locator('data-chart table');
    const points = figures.locator('tr');
    await expect(screen.getByText('CO-502 Screw compressor 2')).toBeVisible();
    // `count()` takes the rows as they are at this moment, so the name of the asset is awaited
    // before it. The later checks only add to this number, so a heading row in the table doesn't
    // matter.
    const before = await points.count();

    await context.setOffline(true);
    await field.fill('9.4');
    await save.click();
    await expect(screen.getByText('The reading inputted is not saved')).toBeVisible();
    // The value has to survive the failure, because the next click on Save sends it without typing
    // it again.
    await expect(field).toHaveValue('9.4');

    await context.setOffline(false);
    await save.click();
    // 9.4 lies above the limit of 9 bar. The message has to be within view, not just somewhere on
    // the page.
    await expect(screen.getByText('Alarm high reached 9bar')).toBeInViewport();
    await expect(points).toHaveCount(before + 1);
    await expect(figures).toContainText('9.4 bar');
    await expect(screen.locator('data-chart svg')).toBeInViewport({ ratio: 0.9 });

    await field.fill('7.4');
    await save.click();
    await expect(screen.getByText('Alarm high reached')).toBeHidden();
    // The correction replaces the reading: with 5 rows before, there are 6 after 9.4 and still 6
    // after 7.4. As 7.4 is under 9 bar, the alarm goes too.
    await expect(points).toHaveCount(before + 1);
    await expect(figures).not.toContainText('9.4 bar');
  });
});

test('a movement is asked for, and accepted by the one who was told of it', async ({ page, browser }) => {
  await label(page, 'WR-601');
  await signIn(page, 'E134');
  const asset = await openAsset(page);
  await asset.getByRole('button', { name: 'Movement' }).click();
  const movement = page.locator('page-asset-register-movement');
  await movement.getByText('To', { exact: true }).click();
  const places = page.locator('page-modal-search-location');
  await places.getByPlaceholder('Search').fill('SURF');
  await places.getByText('WN-SURF', { exact: true }).click();
  await movement.getByText('Submit to').click();
  const people = page.locator('page-modal-search-employee');
  // The pattern is anchored because a plain string would also match longer captions that contain
  // it. The caption can occur more than once among the segments, so the first and the last are
  // both clicked before the search.
  const everybody = people.locator('ion-segment-button', { hasText: /^All$/ });
  await everybody.first().click();
  await everybody.last().click();
  await people.getByPlaceholder('Search').fill('Faure');
  await people.getByText('Étienne Faure').click();

  // A context of its own keeps the second user's session apart from the first one's. He signs in
  // before the movement is saved, so he is already there when it is asked for.
  const judge = await (await browser.newContext()).newPage();
  await signIn(judge, 'E121');
  await movement.getByRole('button', { name: 'Save' }).click();
  await expect(movement.getByText('Marlene von der Heide')).toBeVisible();

  await judge
    .getByRole('button', { name: /^Notifications \(/ })
    .last()
    .click();
  await judge.locator('page-modal-notification').getByText('Movement of WR-601').click();
  await judge.getByRole('button', { name: 'Accept' }).click();
  // The button goes once the answer is given. Closing the context straight after the click could
  // cut the request off.
  await expect(judge.getByRole('button', { name: 'Accept' })).toBeHidden();
  await judge.context().close();

  await movement.getByRole('button', { name: 'Back' }).click();
  // The first user's page was open all the while and must show the new place after going back,
  // without being loaded again.
  await expect(asset.getByText('WN-SURF')).toBeVisible();
});

test('a mould goes to a machine and comes back', async ({ page }) => {
  await label(page, 'DC-220');
  await signIn(page, 'E134');
  await openTile(page, 'Moulds', 'Assets');
  await page.getByText('F-1004', { exact: true }).click();
  const mould = page.locator('page-asset-mould');
  await mould.getByRole('button', { name: 'New use' }).click();
  const form = page.locator('page-asset-used-in');
  // A use can't be saved without a machine; the scan on the next line supplies it.
  await expect(form.getByRole('button', { name: 'Save' })).toBeDisabled();
  await form.getByRole('button', { name: 'Scan' }).click();
  await form.getByRole('button', { name: 'Save' }).click();
  await expect(mould.getByText('DC-220 Druckgießmaschine')).toBeVisible();

  await mould.getByRole('button', { name: 'Finish current use' }).click();
  // The digits go to the focused element, so the form has to put the focus on the quantity by
  // itself.
  await expect(form.getByLabel('Quantity')).toBeFocused();
  await page.keyboard.type('1840');
  await form.getByRole('button', { name: 'Save' }).click();
  await expect(mould.getByRole('button', { name: 'New use' })).toBeVisible();
  await mould.getByText('History').click();
  // The use just finished has to stand at the top of the history.
  await expect(page.locator('page-asset-mould-history ion-item').first()).toContainText('Quantity: 1840');
});

test.describe('who keeps the register', () => {
  // `route.abort()` shows up in the browser as ERR_FAILED, and the photo test uses it on the
  // attachments.
  test.use({ user: 'E134', allowedErrors: [/ERR_FAILED.*attachments/] });

  test('a movement stays accepted when the asset is edited right after, and its answer comes late', async ({
    page,
    demo,
  }) => {
    await label(page, 'FL-602');
    await signIn(page, demo.user);
    const asset = await openAsset(page);
    await asset.getByRole('button', { name: 'Movement' }).click();
    // Two signals, each a promise whose resolve function is taken out: `letGo` frees the held
    // answer, `accepted` tells that the server has given it. The executors run at once, so the
    // empty functions are replaced before anyone calls them; they are there because the compiler
    // can't see that assignment.
    let letGo: () => void = () => undefined;
    const free = new Promise<void>((resolve) => (letGo = resolve));
    let accepted: () => void = () => undefined;
    const isAccepted = new Promise<void>((resolve) => (accepted = resolve));
    // `route.fetch()` carries the request to the server, so the movement is accepted there while
    // the page still waits for its answer.
    await page.route(/movements\/\d+$/, async (route) => {
      const response = await route.fetch();
      accepted();
      await free;
      await route.fulfill({ response });
    });
    await page.getByRole('button', { name: 'Accept' }).click();
    await page.locator('page-asset-register-movement').getByRole('button', { name: 'Back' }).click();
    // Edit is clicked only when the server has accepted the movement and the page doesn't know it
    // yet. Without this wait the click could come before the request has got through.
    await isAccepted;
    const edit = asset.getByRole('button', { name: 'Edit' });
    await edit.click();
    // Edit has to wait for the pending answer. A form opened now could still hold the place from
    // before the movement, and saving it would undo the acceptance.
    await expect(edit).toHaveAttribute('aria-busy', 'true');
    letGo();
    const form = page.locator('page-asset-register-create');
    await form.getByLabel('Model').fill('H25 D');
    await form.getByText('Save', { exact: true }).click();
    await expect(asset.getByText('H25 D')).toHaveCount(1);
    await expect(asset.getByText('WN-MACH').first()).toBeVisible();
  });

  test('a photo whose answer is lost is there once, and one that is on its way comes after', async ({ page, demo }) => {
    await equip(page, 'CO-501');
    await signIn(page, demo.user);
    const asset = await openAsset(page);
    await asset.getByRole('button', { name: 'Edit' }).click();
    const files = page.locator('page-asset-register-create record-files');
    const takePhoto = async (name: string) => {
      await files.getByRole('button', { name: 'Take a photo' }).click();
      await page.locator('ion-alert input').fill(name);
      await answerAlert(page, 'OK', 'New attachment');
    };
    const uploads = /files\/attachments$/;
    // The server gets the photo, the page gets a failure.
    await page.route(uploads, async (route) => {
      await route.fetch();
      await route.abort();
    });
    await takePhoto('Type plate');
    await expect(files.getByText('Type plate')).toHaveCount(1);
    // The photo is shown once and was sent once: the failure didn't set off a second upload.
    expect(await demo.requests('POST', '/files/attachments')).toHaveLength(1);
    // Taken away before the next photo, whose answer is to come late and not to be lost.
    await page.unroute(uploads);

    const letGo = await hold(page, uploads);
    // The wait is set up before the photo is taken, since a request that has already gone out
    // wouldn't be noticed. It is awaited before Back, so the form is left while the upload is
    // under way.
    const upload = page.waitForRequest(uploads);
    await takePhoto('Coupling');
    await upload;
    await page.locator('page-asset-register-create').getByRole('button', { name: 'Back' }).click();
    await expect(page.locator('page-asset-register-create')).toBeHidden();
    // The answer comes when the form that started the upload is gone, so the asset's own page has
    // to show the photo.
    letGo();
    await asset.getByRole('button', { name: 'Attachments' }).click();
    await expect(asset.getByText('Coupling')).toBeVisible();
    await expect(asset.getByText('Type plate')).toHaveCount(1);
  });

  test('behind an asset lie its failures, its own tables and its dates', async ({ page, demo }) => {
    await label(page, 'TP-210');
    await signIn(page, demo.user);
    const asset = await openAsset(page);

    await asset.getByText('Fault Tree').click();
    const tree = page.locator('page-asset-register-fault-tree');
    // Each click opens the level that holds the next code. The match is exact because such short
    // codes can also be part of other texts.
    for (const code of ['LEAK', 'FAT', 'MAT', 'REPL']) await tree.getByText(code, { exact: true }).click();
    await tree.getByText('Hose burst under load').click();
    await expect(page.locator('page-wo-history').getByText('8. Archived')).toBeVisible();
    // Pages further back stay in the document, each with its own Back button; the last one belongs
    // to the page on top.
    await page.getByRole('button', { name: 'Back' }).last().click();
    await tree.getByText('Class: PRES').click();
    await expect(tree.getByText('JAM', { exact: true })).toBeVisible();
    await page.getByRole('button', { name: 'Back' }).last().click();

    await asset.getByText('Lubrication points').click();
    const table = page.locator('page-asset-register-freetable');
    const form = page.locator('page-asset-register-freetable-form');
    await table.getByRole('button', { name: 'Add' }).click();
    await form.getByLabel('Lubrication point').fill('Eccentric shaft');
    await form.getByText('Lubricant', { exact: true }).click();
    await page.getByText('Chain spray').click();
    await form.getByRole('button', { name: 'Save' }).click();
    await expect(table.locator('free-table-rows ion-item').first()).toContainText('Lubricant: Chain spray');
    // What is typed and not saved stays out of the table.
    await table.getByText('Eccentric shaft').click();
    await form.getByLabel('Lubrication point').fill('Something else');
    await form.getByRole('button', { name: 'Close' }).click();
    await answerAlert(page, 'OK', 'Not saved data will lost');
    await expect(form).toBeHidden();
    await expect(table.getByText('Eccentric shaft')).toBeVisible();
    await table.getByRole('button', { name: 'Close' }).click();

    await asset.getByText('Life cycle').click();
    await page.getByText('Warranty date').click();
    // OK takes the date the picker proposes. The test doesn't know it beforehand and reads it from
    // the request further down.
    await page.getByRole('button', { name: 'OK' }).click();
    await expect(page.getByText('Successfully updated')).toBeVisible();
    // Leaving and opening the page again makes sure that the date shown isn't just what the picker
    // left behind.
    await page.getByRole('button', { name: 'Back' }).last().click();
    await asset.getByText('Life cycle').click();
    const [saved] = await demo.requests('PATCH', '/assets/register/');
    // The value is sent with the year first and shown with the day first: 2026-03-09 has to appear
    // as 09/03/2026.
    const [year, month, day] = (saved!.body as { value: string }).value.split('-');
    await expect(page.locator('page-asset-register-lifecycle ion-item', { hasText: 'Warranty date' })).toContainText(
      `${day}/${month}/${year}`,
    );
  });
});
