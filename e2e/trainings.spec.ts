import type { Page } from '@playwright/test';
import { answerAlert, expect, openTile, signIn, test } from './support';

/** What the app keeps on the device, as text. */
const stored = () =>
  new Promise<string>((resolve) => {
    const opened = indexedDB.open('keyval-store');
    opened.onsuccess = () => {
      const values = opened.result.transaction('keyval').objectStore('keyval').getAll();
      values.onsuccess = () => resolve(JSON.stringify(values.result));
    };
  });

test.describe('an exam of forty questions', () => {
  test.use({ user: 'E119' });

  const sheet = (page: Page) => page.locator('page-risk-exams');
  const question = (page: Page) => page.locator('page-risk-exams-question');
  const next = (page: Page) => question(page).getByRole('button', { name: 'Next question' });

  /** The first option, the first two, a number or a text, by what is asked. */
  async function answer(page: Page) {
    const field = question(page).locator('input:visible');
    const choices = question(page).locator('ion-radio, ion-checkbox');
    await expect(field.or(choices.first())).toBeVisible();
    if (!(await choices.count())) return field.fill('160');
    await choices.first().tap();
    if ((await question(page).locator('ion-checkbox').count()) > 1) await choices.nth(1).tap();
  }

  async function answerUntil(page: Page, from: number, to: number) {
    for (let number = from; number <= to; number++) {
      await expect(question(page)).toContainText(`Question ${number}/40`);
      await answer(page);
      await next(page).tap();
    }
  }

  const openExam = async (page: Page) => {
    await openTile(page, 'Exams', 'Assets');
    await page.getByText('Annual safety exam').tap();
  };

  test('goes on where it was, names what the server lacks, and ends with a score', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openExam(page);
    await sheet(page).getByRole('button', { name: 'Start exam' }).tap();
    await answerAlert(page, 'OK', 'Start exam');
    await sheet(page).getByRole('button', { name: 'Next question' }).tap();
    await answerUntil(page, 1, 4);

    await expect(question(page)).toContainText('Question 5/40');
    await demo.rules({ match: 'PATCH A/risks/exams_questions', times: 1, refuse: { code: 500, message: 'Busy' } });
    await answer(page);
    await next(page).tap();
    await answerAlert(page, 'Close', 'Busy');
    await expect(question(page)).toContainText('Question 5/40');
    await question(page).getByRole('button', { name: 'Close' }).tap();
    await expect(sheet(page)).toContainText('Done: 4/40');
    await sheet(page).getByRole('button', { name: 'Validation' }).tap();
    await expect(page.locator('ion-alert')).toContainText(/does not have these answers yet.*\n5\. The light curtain/);
    await expect(page.locator('ion-alert')).toContainText(/not answered\n6\. Who may enter/);
    await answerAlert(page, 'OK');

    await sheet(page).getByRole('button', { name: 'Next question' }).tap();
    await expect(question(page).getByRole('radio', { name: 'Bridge it' })).toBeChecked();
    await next(page).tap();
    await answerUntil(page, 6, 8);
    await expect(question(page)).toContainText('Question 9/40');
    await question(page).locator('input').fill('The yellow on');
    // The app may end as soon as the device has stored the letters.
    await expect.poll(() => page.evaluate(stored)).toContain('The yellow on');

    await page.reload();
    await signIn(page, demo.user);
    await openExam(page);
    await expect(sheet(page)).toContainText('Done: 8/40');
    await sheet(page).getByRole('button', { name: 'Next question' }).tap();
    await expect(question(page)).toContainText('Question 9/40');
    await expect(question(page).locator('input')).toHaveValue('The yellow on');
    await answerUntil(page, 9, 40);

    await expect(sheet(page)).toContainText('Done: 40/40');
    await sheet(page).getByRole('button', { name: 'Validation' }).tap();
    await answerAlert(page, 'OK', 'Are you sure');
    await expect(sheet(page)).toContainText(/Result: Failed\s*The target score was 30, your score is \d+/);
    const wrong = sheet(page).locator('ion-item', { hasText: '5. The light curtain' });
    await expect(wrong).toContainText('Correct answer: Stop the press and report it');
    await expect(wrong).toContainText('Your answer: Bridge it until the end of the shift');
  });
});

test('trainings are marked as completed in the row, and certificates say when they run out', async ({ page, demo }) => {
  await signIn(page, demo.user);
  await openTile(page, 'Trainings', 'Assets');
  const training = page.locator('page-risk-trainings-list ion-item', { hasText: 'A/B-07' });
  const mark = training.getByRole('button', { name: 'Completed', exact: true });
  await mark.tap();
  await expect(training.locator('ion-badge')).toHaveText('To complete');
  await mark.tap();
  await expect(training.locator('ion-badge')).toHaveText('Completed');
  await training.getByText('A/B-07').tap();
  await expect(page.locator('page-risk-trainings')).toContainText('two hours');

  await page.locator('page-risk-trainings').getByRole('button', { name: 'Back' }).tap();
  await page.locator('page-risk-trainings-list').getByRole('button', { name: 'Back' }).tap();
  await openTile(page, 'Certificates', 'Assets');
  await page.getByText('C-2100').tap();
  await expect(page.locator('expiry-badge')).toContainText('in 9 days');
});
