import type { Page } from '@playwright/test';
import { answerAlert, expect, openTile, signIn, test } from './support';

const back = (page: Page) => page.getByRole('button', { name: 'Back' }).last().click();

test.describe('a project', () => {
  test.use({ user: 'carla@nord.example' });

  test('is entered, validated, gets a work order, and is closed', async ({ page, demo }) => {
    await page.addInitScript(() => Object.assign(window, { deviceStandIn: { scanner: () => 'CO-501' } }));
    await signIn(page, demo.user);
    await openTile(page, 'Projects', 'Assets');
    const list = page.locator('page-eng-projects-list');
    await list.getByRole('button', { name: 'Add' }).click();
    const form = page.locator('page-eng-projects-view');
    await form.getByLabel('Project Name').fill('Quiet compressors');
    await expect(form.getByRole('button', { name: 'Save' })).toBeDisabled();
    await form.getByText('Location').click();
    await page.locator('page-modal-search-location').getByText('WN-CAST-A1').click();
    await form.getByRole('button', { name: 'Save' }).click();
    await answerAlert(page, 'OK', 'Successfully saved');

    await list.getByText('Quiet compressors').click();
    const project = page.locator('page-eng-projects-create');
    await project.getByRole('button', { name: 'Valid This Project' }).click();
    await answerAlert(page, 'OK', 'Are you sure');
    await expect(project.getByText('5. On going')).toBeVisible();
    await expect(project.getByRole('button', { name: 'Close This Project' })).toHaveCount(0);

    await project.getByRole('button', { name: 'Create work order' }).click();
    const order = page.locator('page-wo-create');
    await expect(order).toBeVisible();
    await back(page);
    await project.getByRole('button', { name: 'Edit' }).click();
    await form.getByLabel('Project Name').fill('Silent compressors');
    await form.getByRole('button', { name: 'Save' }).click();
    await expect(page.getByText('Successfully updated')).toBeVisible();
    await demo.clear();
    await demo.rules({ match: 'GET M/engineering/projects/', times: 1, delay: 2_000 });
    await back(page);
    await expect(form).toBeHidden();
    await back(page);
    await expect(list.locator('ion-item', { hasText: 'Silent compressors' })).toContainText('5. On going');
    const lists = (await demo.requests('GET')).filter(({ path }) => path.endsWith('engineering/projects'));
    expect(lists).toEqual([]);

    await list.getByText('P-2404').click();
    await project.getByRole('button', { name: 'Close This Project' }).click();
    await answerAlert(page, 'OK', 'Are you sure');
    await expect(project.getByText('6. Closed')).toBeVisible();
    await expect(project.locator('ion-footer')).toHaveCount(0);
  });
});

test.describe('documents', () => {
  test.use({ allowedErrors: [/400/] });

  test('open without barring the way back, and a broken one says so', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openTile(page, 'Documents', 'Assets');
    const list = page.locator('page-eng-documents-list');
    await list.locator('ion-segment-button', { hasText: 'Circuit diagrams' }).click();
    await expect(list.getByText('DOC-1 Manuals')).toBeHidden();

    await demo.rules({ match: 'GET M/engineering/documents/DOC-2', delay: 60_000 });
    await list.getByText('DOC-2 Circuit').click();
    const notice = page.locator('ion-toast', { hasText: 'DOC-2' });
    await expect(notice).toBeVisible();
    await back(page);
    await expect(list).toBeHidden();
    await notice.getByRole('button', { name: 'Cancel' }).click();
    await expect(notice).toHaveCount(0);

    await openTile(page, 'Documents', 'Assets');
    await demo.rules({ match: 'GET M/engineering/documents/DOC-1', status: 200, body: '' });
    await list.getByText('DOC-1 Manuals').click();
    await answerAlert(page, 'Close', 'damaged');
    const opened = page.waitForEvent('popup');
    await list.getByText('DOC-3 Safety').click();
    await opened;
  });
});
