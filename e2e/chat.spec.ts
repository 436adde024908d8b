/*
 * Plays chats between two signed-in people, each in a browser context of their own, and looks at
 * the same message from both sides. The small helpers find the parts of the chat pages; `write`,
 * `choose` and `secondPerson` are the steps that the tests share. A message's last word tells how
 * far it has come: Sent, Received or Read. `demo` adds what users can't do themselves, such as
 * dropping sockets, disturbing requests and pushing messages. Several waits are started before the
 * action they belong to, because what they wait for is over quickly.
 */
import type { Browser, Locator, Page } from '@playwright/test';
import { answerAlert, Demo, expect, signIn, test } from './support';

const bubbles = (page: Page) => page.locator('page-chat2-discussion message-bubble');
const field = (page: Page) => page.getByRole('textbox', { name: 'Message' });
const tab = (page: Page) => page.locator('ion-tab-button', { hasText: 'Chats' });
/**
 * The name matches as a part of the text, so “Furnace” finds the group before and after it is
 * renamed to “Furnace 2”.
 */
const discussion = (page: Page, name: string) => page.locator('page-chat2-list ion-item', { hasText: name });
const back = (page: Page) => page.getByRole('button', { name: 'Back' }).last().click();

async function write(page: Page, text: string) {
  await field(page).fill(text);
  // Exact, because other buttons have the word in their names too, such as “Send again” and
  // “Release to send”.
  await page.getByRole('button', { name: 'Send', exact: true }).click();
}

/**
 * People are searched and ticked one after the other, so the picker has to keep the earlier ticks
 * when the search changes. The name of the last button is matched by its beginning only.
 */
async function choose(page: Page, ...people: string[]) {
  const picker = page.locator('page-chat2-create');
  for (const person of people) {
    await picker.getByRole('searchbox').fill(person);
    await picker.locator('ion-item', { hasText: person }).getByRole('checkbox').click();
  }
  await picker.getByRole('button', { name: /^Finish/ }).click();
}

/**
 * A context of its own keeps the two sessions apart in one browser. The page returned stands on
 * the list of chats with no discussion open, so what arrives is unread at first. Whoever calls
 * this also closes the context.
 */
async function secondPerson(browser: Browser, who: string) {
  const context = await browser.newContext();
  const page = await context.newPage();
  await signIn(page, who);
  await tab(page).click();
  return page;
}

/**
 * The position is measured from the top of the view, so it changes when the content moves under
 * the reader. A row that isn't drawn has no box, and the call then fails.
 */
async function inView(row: Locator) {
  return (await row.boundingBox())!.y;
}

test.describe('two people', () => {
  test.use({ user: 'E119' });

  test('write, show and tell each other things', async ({ page, browser, demo }) => {
    // Microphone and camera are replaced before the app loads, and only on this page; the other
    // side just receives.
    await page.addInitScript(() => {
      const hum = new AudioContext();
      navigator.mediaDevices.getUserMedia = async () => {
        // Each call gives a new stream, so one that the app has stopped doesn't silence the next.
        // The oscillator puts a real tone on it, so there is something to record.
        const microphone = hum.createMediaStreamDestination();
        const tone = new OscillatorNode(hum);
        tone.connect(microphone);
        tone.start();
        return microphone.stream;
      };
      Object.assign(window, {
        deviceStandIn: {
          // `toBlob` hands over its result in a callback, so it is wrapped in a promise. The
          // picture is a black JPEG of 40 by 30 pixels.
          picture: async () => {
            const canvas = Object.assign(document.createElement('canvas'), { width: 40, height: 30 });
            canvas.getContext('2d')!.fillRect(0, 0, 40, 30);
            return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg'));
          },
        },
      });
    });
    const anan = await secondPerson(browser, 'E129');
    await signIn(page, demo.user);
    await tab(page).click();
    await page.getByRole('button', { name: 'Create Conversation' }).first().click();
    await choose(page, 'Anan');

    await write(page, 'Are you at the press?\n<img src=x onerror=alert(1)> <b>now</b>');
    await expect(tab(anan)).toContainText('1');
    await discussion(anan, 'Jun').click();
    // The tags have to appear as they were typed. Had they been taken as markup, they would be
    // missing from the text of the bubble. `\s+` stands for the line break, and the list of one
    // pattern also says that there is just one bubble.
    await expect(bubbles(anan)).toHaveText([/at the press\?\s+<img src=x onerror=alert\(1\)> <b>now<\/b>/]);
    await expect(bubbles(page)).toHaveText([/Read$/]);

    await anan.getByRole('button', { name: 'Emoji' }).click();
    await anan.getByRole('button', { name: '👌' }).click();
    await anan.getByRole('button', { name: 'Send', exact: true }).click();
    await expect(bubbles(page).last()).toHaveText(/👌/);

    await page.getByRole('button', { name: 'Add' }).click();
    await page.getByRole('button', { name: 'Picture' }).click();
    await page.getByRole('button', { name: 'Camera' }).click();
    await expect(bubbles(anan).last().locator('img[src^="data:image"]')).toBeVisible();

    await page.getByRole('button', { name: 'Voice' }).click();
    const talk = page.getByRole('button', { name: 'Hold to talk' });
    // Hovering brings the pointer over the button, and pressing and releasing are then separate
    // steps, as the recording lasts as long as the button is held.
    await talk.hover();
    await page.mouse.down();
    await expect(page.getByRole('button', { name: 'Release to send' })).toBeVisible();
    // He speaks for a second.
    await page.waitForTimeout(1_000);
    await page.mouse.up();
    const voice = bubbles(anan)
      .last()
      .getByRole('button', { name: /^Voice \d+"/ });
    await expect(voice).toBeVisible();
    // The pressed state lasts only as long as the short recording plays. Waiting for it only after
    // the click could come too late.
    const played = bubbles(anan).last().locator('[aria-pressed=true]').waitFor();
    await voice.click();
    await played;

    await page.getByRole('button', { name: 'Add' }).click();
    await page.getByRole('button', { name: 'Spare part' }).click();
    await page.locator('page-modal-search-spare-part ion-item', { hasText: 'HY-1107' }).click();
    await bubbles(anan)
      .last()
      .getByRole('button', { name: /HY-1107/ })
      .click();
    await expect(anan.locator('page-stock-spare-parts')).toContainText('Sealing kit');

    // What comes while a record covers the discussion is unread until he is back.
    await page.getByRole('button', { name: 'Write' }).click();
    await write(page, 'Two of them, please');
    // The message has reached the other side, but a spare part lies over the discussion there, so
    // it stops at Received. Going back uncovers it and turns it into Read.
    await expect(bubbles(page).last()).toHaveText(/Received$/);
    await back(anan);
    await expect(bubbles(page).last()).toHaveText(/Read$/);
    // Six so far on both sides: the question, the emoji, the picture, the voice, the spare part
    // and the last request.
    await expect(bubbles(page)).toHaveCount(6);
    await expect(bubbles(anan)).toHaveCount(6);

    // What was written while he had no connection.
    await anan.context().setOffline(true);
    // Dropped at the server as well, so that the message can't arrive over a connection opened
    // before he went offline.
    await new Demo(page.request, 'E129').dropSockets();
    await write(page, 'Still there?');
    await expect(bubbles(page).last()).toHaveText(/Sent$/);
    await anan.context().setOffline(false);
    // The list fixes number and order: the message missed comes last and once. `/^/` matches
    // anything and stands for the picture, which has no text of its own to go by.
    await expect(bubbles(anan)).toHaveText([/press/, /👌/, /^/, /\d"/, /HY-1107/, /Two of them/, /Still there/]);
    await expect(bubbles(page).last()).toHaveText(/Read$/);
    await back(anan);
    // Nothing but the caption may be left on the tab; an unread message would add its number.
    await expect(tab(anan)).toHaveText(/^\s*Chats\s*$/);
    await anan.context().close();
  });
});

test.describe('a message', () => {
  test.use({ user: 'E131', allowedErrors: [/ERR_|WebSocket/] });

  test('is never lost when the network fails or the app ends', async ({ page, browser, demo }) => {
    const claire = await secondPerson(browser, 'E128');
    await signIn(page, demo.user);
    await tab(page).click();
    await page.getByRole('button', { name: 'Create Conversation' }).first().click();
    await choose(page, 'Claire');
    await write(page, 'First');
    await discussion(claire, 'Pascal').click();
    await expect(bubbles(claire)).toHaveCount(1);

    // The server takes the second, and the answer is lost; the third never gets there.
    await page.route('**/messages', async (route) => {
      await route.fetch();
      await route.abort();
    });
    // Set up before the message is written, and awaited before the route is removed, so the
    // failure has surely reached the app while the route was still in force.
    const lost = page.waitForEvent('requestfailed');
    await write(page, 'Second');
    await expect(bubbles(claire)).toHaveCount(2);
    await lost;
    await page.unroute('**/messages');
    await demo.rules({ match: 'POST A/collaboration', drop: true });
    await write(page, 'Third');
    await expect(page.getByRole('button', { name: /Send again/ }).last()).toBeVisible();
    // Typed and not sent: this draft has to be there again after the restart.
    await field(page).fill('Half a sen');
    // With the sockets gone the answer can't be pushed to this page, so it has to be fetched when
    // the app starts again.
    await demo.dropSockets();
    await write(claire, 'Are you there?');

    // Signing in again starts the app anew. The draft and the unsent message can't come from the
    // server, so the app has to have kept them. The rule is lifted after that, so the third
    // message still waits for its button.
    await signIn(page, demo.user);
    await demo.clear();
    await discussion(page, 'Claire').click();
    await expect(field(page)).toHaveValue('Half a sen');
    // The second is there once although its sending seemed to fail. The third was written before
    // the answer but stands below it, since it hasn't been sent. The `s` flag lets the dot run
    // across line breaks.
    await expect(bubbles(page)).toHaveText([/First/, /Second/, /Are you there/, /Third.*Send again/s]);
    await page.getByRole('button', { name: /Send again/ }).click();
    await expect(bubbles(claire)).toHaveText([/First/, /Second/, /Are you there/, /Third/]);
    await expect(bubbles(page).last()).toHaveText(/Third.*Read/s);
    await claire.context().close();
  });
});

test.describe('a group', () => {
  test.use({ user: 'E122' });

  test('is made, renamed and reported by its owner, and shows nothing new to those who left it', async ({
    page,
    browser,
    demo,
  }) => {
    const somchai = await secondPerson(browser, 'E115');
    await signIn(page, demo.user);
    await tab(page).click();
    await page.getByRole('button', { name: 'Create Conversation' }).first().click();
    await choose(page, 'Somchai', 'Mathilde');
    // With more than one person chosen, a name is asked for before the group is made.
    await page.locator('ion-alert input').fill('Furnace');
    await answerAlert(page, 'Confirm');
    await write(page, 'Welcome');
    await expect(discussion(somchai, 'Furnace')).toContainText('Welcome');

    await page.getByRole('button', { name: 'Group Members' }).click();
    const group = page.locator('page-chat2-group');
    await group.locator('input').fill('Furnace 2');
    // There is no button for the name; leaving the field saves it.
    await group.locator('input').blur();
    await expect(page.locator('ion-toast', { hasText: 'Successfully updated' }).first()).toBeVisible();
    const member = group.locator('swipe-row', { hasText: 'Somchai' });
    // The rule disturbs the first removal only. The member has to be gone from the list all the
    // same.
    await demo.rules({ match: 'DELETE A/collaboration', times: 1, drop: 'after' });
    await member.getByRole('button', { name: 'Options' }).click();
    await member.getByText('Delete', { exact: true }).click();
    await expect(group.locator('ion-item', { hasText: 'Somchai' })).toHaveCount(0);
    await group.getByRole('button', { name: 'Add' }).click();
    await choose(page, 'Hiroshi');
    await expect(group.locator('ion-item', { hasText: 'Hiroshi' })).toBeVisible();

    await back(page);
    await expect(page.locator('page-chat2-discussion page-header')).toContainText('Furnace 2');
    await write(page, 'Only for us');
    await expect(bubbles(page)).toHaveCount(2);
    // Looked at after the message stands in the sender's own discussion. In the list of the one
    // removed, the last text is still the one from before.
    await expect(discussion(somchai, 'Furnace')).toContainText('Welcome');

    await page.getByRole('button', { name: 'More' }).click();
    await page.getByRole('button', { name: 'Report' }).click();
    const report = page.locator('page-chat2-report');
    await report.getByRole('button', { name: 'Report' }).click();
    // A report without a reason is turned down with a message, and the page stays open to be
    // filled in.
    await answerAlert(page, 'Close', 'reason');
    await report.getByRole('textbox').fill('Insults');
    await report.getByRole('button', { name: 'Report' }).click();
    await answerAlert(page, 'OK');
    await expect(report).toHaveCount(0);
    // The first report sent is the one with the reason, so the empty attempt before it sent
    // nothing.
    expect((await demo.requests('POST', '/reports'))[0].body).toMatchObject({ report_reason: 'Insults' });
    await somchai.context().close();
  });
});

test.describe('a long discussion', () => {
  test.use({ user: 'E114' });

  test('keeps in its place what is read, whatever comes above and below', async ({ page, demo }) => {
    const object = (id: number, text: string, thread_id = 1) => ({
      ...{ id, thread_id, thread_name: 'Casting', thread_type: 'group', sentAt: '2026-01-02 10:00:00', status: 'read' },
      ...{ author: 'Wei', author_push_id: 'wn-106', text, type: 'text', incoming: true, duration: 0, base64: '' },
    });
    // The length varies with `(at * 7) % 40`: no words at 0, 7 at 1, 35 at 5 and 2 at 6. The rows
    // get different heights, so a place can't be kept by counting rows.
    const messages = (from: number, count: number) =>
      Array.from({ length: count }, (_, at) => object(from + at, `No. ${from + at} ${'word '.repeat((at * 7) % 40)}`));
    const reply = (from: number, count: number, pageIndex: number) => ({
      match: 'GET A/collaboration/discussions/',
      times: 1,
      body: { data: { items: messages(from, count), pageIndex } },
    });
    await signIn(page, demo.user);
    await tab(page).click();
    await discussion(page, 'Shift').waitFor();
    // The last rule given counts first.
    await demo.rules(reply(100_100, 1_000, 1), reply(100_000, 100, 2));
    await discussion(page, 'Shift').click();
    await expect(bubbles(page).last()).toContainText('No. 101099');
    // A thousand messages and more are loaded, but only those around the view may be in the
    // document.
    expect(await bubbles(page).count()).toBeLessThan(150);

    // Up to the first of those loaded, and on into the older ones.
    await page.locator('page-chat2-discussion ion-content').evaluate(async (content: HTMLIonContentElement) => {
      const scroller = await content.getScrollElement();
      // Rows added above can push the view away from the top, so it is sent back there at each
      // frame until the oldest message is the first one drawn. If no bubble is drawn for a moment,
      // the comparison gives undefined and the loop goes on.
      while (!content.querySelector('message-bubble')?.textContent.includes('No. 100000 ')) {
        scroller.scrollTop = 0;
        await new Promise(requestAnimationFrame);
      }
      // Away from the very top, so that there are messages both above and below the one being
      // read.
      scroller.scrollTop = 900;
    });
    const read = bubbles(page).filter({ hasText: 'No. 100012 ' });
    const place = await inView(read);
    const [{ path }] = await demo.requests('GET', '/collaboration/discussions/');
    // The discussion's number is taken from a request the app has made: the first digits after
    // `/discussions/`. With the default of 1 the pushed message could belong to another
    // discussion.
    const id = Number(/\d+/.exec(path.split('/discussions/')[1])![0]);
    // The app reports the pushed message as read, which shows that it has been dealt with.
    // Measuring earlier would compare the place with itself.
    const heard = page.waitForRequest(/message_read/);
    await demo.push({ type: 'chat', alert: '', id, object: object(200_000, 'News', id) });
    await heard;
    // Less than two pixels leaves room for rounding. The position is polled because the view may
    // need a moment to settle.
    await expect.poll(async () => Math.abs((await inView(read)) - place)).toBeLessThan(2);
  });
});

test('a notification opens its discussion, from the list and from the tray', async ({ page, demo }) => {
  await page.addInitScript(() => {
    // The phone's tray: a tap comes as a click on the notification.
    class Tray extends EventTarget {
      /**
       * Permission counts as given from the start, so no question comes up in the browser.
       */
      static permission = 'granted';
      static requestPermission = async () => 'granted';
      constructor(title: string, options: NotificationOptions) {
        super();
        // Only a text with “tray” in it is tapped, so the first notification can be opened from
        // the list alone. The half second gives the app time to add its listener after the
        // constructor has returned.
        if (options.body?.includes('tray')) setTimeout(() => this.dispatchEvent(new Event('click')), 500);
      }
    }
    Object.assign(window, { Notification: Tray });
  });
  await signIn(page, demo.user);
  await tab(page).click();
  await page.getByRole('button', { name: 'Create Conversation' }).first().click();
  await choose(page, 'Linh');
  await write(page, 'Look at this');
  await expect(bubbles(page)).toHaveText([/Sent|Received/]);
  const [{ path }] = await demo.requests('POST', '/messages');
  // The lookahead takes the digits right before `/messages`: a path ending in `42/messages` gives
  // 42. `Number` turns the match, a list of one, into that number.
  const id = Number(/\d+(?=\/messages)/.exec(path));
  await back(page);

  // Another tab is in front when the notification comes, so opening it has to lead over to the
  // chats as well.
  await page.locator('ion-tab-button', { hasText: 'Requests' }).click();
  await demo.push({ type: 'chat', alert: 'Linh: Done', id });
  await page.getByRole('button', { name: /^Notifications \(1\)/ }).click();
  await page.getByText('Linh: Done').click();
  await expect(bubbles(page)).toHaveText([/Look at this/]);
  await back(page);
  // Going back twice leaves the discussion and the page before it, so that the one opened next
  // comes from the tap in the tray.
  await back(page);

  await demo.push({ type: 'chat', alert: 'Linh: from the tray', id });
  await expect(bubbles(page)).toHaveText([/Look at this/]);
});
