/*
 * Covers the asset register from list to page to form: finding a machine by scan, the header over
 * the picture, the location tree, and entering and changing an asset. The tree gets made-up
 * answers from a route, so its size is known; the other tests work on what the demo server holds.
 * The last test holds back the saving of a value twice, to see that neither going back nor typing
 * on loses or doubles it.
 */
import { answerAlert, expect, hold, signIn, test } from './support';

test.describe('the asset register', () => {
  test('a technician scans a machine, sees what is open on it and whom to call', async ({ page, demo }) => {
    await page.addInitScript(() => {
      // The label holds a whole web address and not the bare code, so the app has to take TP-210
      // out of `eq_code`.
      (window as { deviceStandIn?: object }).deviceStandIn = { scanner: () => 'https://wn.example/?eq_code=TP-210' };
    });
    await signIn(page, demo.user);
    await page.locator('ion-tab-button', { hasText: 'Assets' }).click();
    await page.getByText('Register', { exact: true }).click();
    const list = page.locator('page-asset-register-list');
    // A row in the list shows that the page has loaded before the scan is started.
    await expect(list.getByText('SF-110', { exact: true })).toBeVisible();
    await list.getByText('Scan', { exact: true }).click();

    const asset = page.locator('page-asset-register');
    await expect(asset.getByRole('heading', { name: 'Trimming press', exact: true })).toBeVisible();
    // Being in the document isn't enough here: the warning and the telephone number have to be
    // seen without scrolling.
    await expect(asset.getByText('Relieve the accumulator')).toBeInViewport();
    await expect(asset.getByText('+49 40')).toBeInViewport();
    await asset.getByText('4001 Oil drips').click();
    await expect(page.locator('page-wo-execute').getByRole('heading', { level: 1 })).toContainText('Oil drips');
  });

  test('the header lies clear over the picture until the user scrolls', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await page.locator('ion-tab-button', { hasText: 'Assets' }).click();
    await page.getByText('Register', { exact: true }).click();
    await page.locator('page-asset-register-list').getByText('SF-120', { exact: true }).click();
    const asset = page.locator('page-asset-register');
    await expect(asset.locator('img')).toBeVisible();
    // `scrollToPoint` is a method of the `ion-content` element, so the call runs in the browser
    // and the position is passed in as an argument.
    const scroll = (top: number) =>
      asset
        .locator('ion-content')
        .evaluate(
          (content: HTMLElement & { scrollToPoint(x: number, y: number): Promise<void> }, y) =>
            content.scrollToPoint(0, y),
          top,
        );
    // Taken off its locator, `evaluate` would lose its `this`, hence the `bind`. The locator is
    // looked up again at each call, which the polling needs.
    const background = asset.locator('page-header ion-toolbar').evaluate.bind(asset.locator('page-header ion-toolbar'));
    // The colour is painted by an element inside the toolbar's shadow root, not by the toolbar.
    // What comes back is the whole colour, with the opacity as its fourth figure.
    const alpha = () =>
      background(
        (toolbar) => getComputedStyle(toolbar.shadowRoot!.querySelector('.toolbar-background')!).backgroundColor,
      );
    await expect.poll(alpha).toBe('rgba(1, 96, 152, 0)');
    await scroll(50);
    await expect.poll(alpha).toBe('rgba(1, 96, 152, 0.5)');
    // At 50 the opacity is 0.5, and at 150 it has to have stopped at 1. The browser writes a full
    // colour as `rgb` without a fourth figure, so the expected text changes its form.
    await scroll(150);
    await expect.poll(alpha).toBe('rgb(1, 96, 152)');
  });

  test('a long location tree is there to its end after a branch has opened', async ({ page, demo }) => {
    // Code and name appear together, so `node('Hall', 1, …)` shows as “Hall1 Hall”. Only level 2
    // has children, which makes the halls open and the lines end there.
    const node = (name: string, id: number, level: number, lft: number) => ({
      ...{ id, code: `${name}${id}`, name, level, lft, rgt: lft + 10, has_children: level === 2 ? 1 : 0 },
    });
    await page.route(/structure_lazy\/\d+/, (route) => {
      // A request for 0 is for the top and gets 100 halls. Any other number is a branch and gets
      // ten lines, whichever hall was opened.
      const isTop = route.request().url().includes('/0');
      const items = isTop
        ? Array.from({ length: 100 }, (_, at) => node('Hall', at + 1, 2, at * 100))
        : Array.from({ length: 10 }, (_, at) => node('Line', at + 1, 3, at));
      return route.fulfill({ json: { data: { items } } });
    });
    await signIn(page, demo.user);
    await page.locator('ion-tab-button', { hasText: 'Assets' }).click();
    await page.getByText('Register', { exact: true }).click();
    await page.locator('ion-segment-button', { hasText: 'Structure' }).click();
    const tree = page.locator('location-tree');
    // The halls far below make room for what is in view.
    await expect(tree.getByText('Hall1 Hall', { exact: true })).toBeVisible();
    // A count of 0 means that the row isn't in the document at all: the tree draws only what is
    // near the view. That is why its full height has to be worked out and can go wrong.
    await expect(tree.getByText('Hall100 Hall', { exact: true })).toHaveCount(0);
    await tree.getByText('Hall1 Hall', { exact: true }).click();
    await expect(tree.getByText('Line10 Line', { exact: true })).toBeVisible();
    // The open branch makes 110 rows out of 100. If the height were still that of 100, the
    // scrolling would end before the last hall.
    await tree
      .locator('ion-content')
      .evaluate((content: HTMLElement & { scrollToBottom(): Promise<void> }) => content.scrollToBottom());
    await expect(tree.getByText('Hall100 Hall', { exact: true })).toBeInViewport();
  });
});

test.describe('who keeps the register', () => {
  test.use({ user: 'E134' });

  test('enters an asset, finds it in the list and changes it', async ({ page, demo }) => {
    // Slash and hash both have a meaning in an address: one parts the path, the other starts the
    // fragment. The code gets through search, page and form only if it is encoded wherever it
    // becomes part of one.
    const code = 'N/1#1';
    await signIn(page, demo.user);
    await page.locator('ion-tab-button', { hasText: 'Assets' }).click();
    await page.getByText('Register', { exact: true }).click();
    await page.getByRole('button', { name: 'Create asset register' }).click();
    const form = page.locator('page-asset-register-create');
    await form.getByLabel('Asset Code', { exact: true }).fill(code);
    await form.getByLabel('Asset Name').fill('Dosing pump');
    await form.getByText('Location', { exact: true }).click();
    await page.locator('page-modal-search-location').getByText('WN-CAST-A1', { exact: true }).click();
    await form.getByText('Save', { exact: true }).click();
    await answerAlert(page, 'OK');

    const list = page.locator('page-asset-register-list');
    await list.getByPlaceholder('Search').fill(code);
    await list.getByText(code, { exact: true }).click();
    const asset = page.locator('page-asset-register');
    await expect(asset.getByText('WN-CAST-A1 Die casting cell A1')).toBeVisible();
    await asset.getByRole('button', { name: 'Edit' }).click();
    await form.getByLabel('Asset Name').fill('Dosing pump for chlorine');
    await form.getByText('Save', { exact: true }).click();
    await expect(asset.getByRole('heading', { name: 'Dosing pump for chlorine' })).toBeVisible();
  });

  test('goes back while a value is on its way, and finds it there, once', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await page.locator('ion-tab-button', { hasText: 'Assets' }).click();
    await page.getByText('Register', { exact: true }).click();
    const list = page.locator('page-asset-register-list');
    await list.getByPlaceholder('Search').fill('SF-120');
    await list.getByText('SF-120', { exact: true }).click();
    const asset = page.locator('page-asset-register');
    const form = page.locator('page-asset-register-create');
    await asset.getByRole('button', { name: 'Edit' }).click();
    const noise = form.locator('asset-characteristics input').last();
    // The field has to be empty at the start, because the first value is then created with a POST
    // and the later ones changed with a PUT, as the counts at the end expect.
    await expect(noise).toHaveValue('');
    await noise.fill('81');
    // Set before Back, because leaving the field is what sends the value.
    const letGo = await hold(page, /assets.register.*characteristic/);
    await page.getByRole('button', { name: 'Back' }).last().click();
    const edit = asset.getByRole('button', { name: 'Edit' });
    await edit.click();
    // The form may open only after the held answer has come; until then it couldn't know of the
    // 81.
    await expect(edit).toHaveAttribute('aria-busy', 'true');
    letGo();
    await expect(noise).toHaveValue('81');

    // Who goes on typing isn't set back by the answer.
    const letSecondGo = await hold(page, /assets.register.*characteristic/);
    await noise.fill('82');
    // Leaving the field sends 82, and its answer is held. The cursor then goes to the end and `.5`
    // is added, so the field is ahead of what the server knows.
    await noise.blur();
    await noise.focus();
    await page.keyboard.press('End');
    await page.keyboard.type('.5');
    // After saving, the asset is read again, and this reading still says 82. The pattern ends
    // after the asset's code, so requests for its characteristics don't count. The wait is set up
    // before the answer is let go, or the reading could be missed.
    const reading = page.waitForResponse(
      (answer) => answer.request().method() === 'GET' && /register\/[^/]+$/.test(answer.url()),
    );
    letSecondGo();
    await expect.poll(() => demo.requests('PUT', '/characteristic')).toHaveLength(1);
    await reading;
    await expect(page.getByText('Successfully updated').last()).toBeVisible();
    // Checked after the reading has arrived, which is the moment when 82 could have replaced what
    // was typed.
    await expect(noise).toHaveValue('82.5');
    await noise.blur();
    await expect.poll(() => demo.requests('PUT', '/characteristic')).toHaveLength(2);
    // In all, 81 went out as the only POST, and 82 and 82.5 as one PUT each. A second POST would
    // mean that the value had been entered twice.
    expect(await demo.requests('POST', '/characteristic')).toHaveLength(1);
  });
});
