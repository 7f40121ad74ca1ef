/*
 * Tests private conversations between demo users, in several tests with both partners' pages open
 * at once. A conversation is created first, which puts the message Hello into it, so row counts
 * include that message. Failures are produced by intercepting requests or sockets, or by taking
 * the browser context offline; held requests are released by resolving a promise. Checks poll or
 * wait for what the page shows, because messages arrive asynchronously, and the tests end by
 * comparing the collected page errors with an empty list.
 */
import type { Locator, Page, WebSocketRoute } from 'playwright-core';
import { expect, test } from 'vitest';
import { WALLET_PIN } from '../scripts/demo/client.ts';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { composer, openFromInbox, pickFromGallery, row, rows, send, startConversation, startVoiceNote } from './testing/chat.ts';
import { watchDevices } from './testing/devices.ts';
import { apiAs, clickButton, openApp, openSettings, seeToast } from './testing/home.ts';
import { enterPin } from './testing/payments.ts';

/**
 * The delivery state is an image with an accessible name, such as Sending, Sent or Read.
 */
const tick = (message: Locator, name: string | RegExp) => message.getByRole('img', { name });
const chooseFromMenu = async (page: Page, name: string) => {
  await clickButton(page, 'More options');
  await page.getByRole('menuitem', { name }).click();
  // As it closes, the menu moves the focus.
  await page.getByRole('menu').waitFor({ state: 'detached' });
};

/** Holds the message until it is selected. */
async function select(page: Page, message: Locator): Promise<void> {
  // The messages move when it disappears.
  await page.getByRole('status', { name: /is typing$/ }).waitFor({ state: 'detached' });
  await message.hover({ position: { x: 5, y: 10 } });
  // The button is held until the selection shows, so the test need not know how long a hold has to
  // last.
  await page.mouse.down();
  await page.getByRole('button', { name: 'Cancel Selection' }).waitFor();
  await page.mouse.up();
}

describeInBrowser('messages', serveDemo, ({ visit }) => {
  async function openBothSides(first: string, second: string) {
    const [one, other] = await Promise.all([visit(), visit()]);
    // The conversation has to exist before the two inboxes can list it, so this step is awaited
    // alone.
    await startConversation(one.page, first, second);
    await Promise.all([openFromInbox(one.page, first, second), openFromInbox(other.page, second, first)]);
    // A function, so that errors from both pages are gathered when the test asks and not when the
    // pages open.
    return [one.page, other.page, () => [...one.errors, ...other.errors]] as const;
  }

  test('two people type, send, reply, react, edit and delete, and each sees what the other does', async () => {
    const [sipho, halima, errors] = await openBothSides('sipho', 'halima');
    // Watched from inside the page, because it shows only for moments.
    let isTypingSeen = false;
    // Started before the first key press and awaited after the loop, so that the indicator does
    // not come and go unseen.
    const typing = halima
      .waitForFunction(() => document.querySelector('[role=status][aria-label$="is typing"]'))
      .then(() => {
        isTypingSeen = true;
      });
    await expect
      .poll(async () => {
        // Each poll types another letter, which keeps the typing signal going until the other page
        // has caught it.
        await composer(sipho).press('a');
        return isTypingSeen;
      })
      .toBe(true);
    await typing;
    await send(sipho, 'Is the goat in the film?');
    await row(halima, 'Is the goat in the film?').waitFor();
    await tick(row(sipho, 'Is the goat'), 'Read').waitFor();

    await select(halima, row(halima, 'Is the goat'));
    await halima.getByRole('toolbar', { name: 'Reactions' }).getByRole('button', { name: '🔥' }).click();
    await row(sipho, 'Is the goat').getByRole('button', { name: 'Reaction: 🔥' }).waitFor();

    // A drag of 100 px to the right, from x 30 to x 130, starts a reply to the message.
    await row(halima, 'Is the goat').dragTo(row(halima, 'Is the goat'), {
      sourcePosition: { x: 30, y: 15 },
      targetPosition: { x: 130, y: 15 },
    });
    await halima.getByText(/^Replying to Sipho/).waitFor();
    await send(halima, 'He has the lead');
    // A locator is resolved at each use, so the same quote can be checked again after the message
    // has been deleted.
    const quote = row(sipho, 'He has the lead').getByRole('blockquote');
    await quote.getByText('Is the goat in the film?').waitFor();

    // Row 0 is Hello. The index is used because the text of this message changes with the edit and
    // the deletion.
    await select(sipho, rows(sipho).nth(1));
    await chooseFromMenu(sipho, 'Edit');
    await send(sipho, 'Is the ram in the film?');
    await rows(halima).nth(1).filter({ hasText: 'Is the ram' }).getByText('Edited').waitFor();

    await select(sipho, rows(sipho).nth(1));
    await clickButton(sipho, 'Delete');
    await rows(halima).nth(1).getByText('This message was deleted').waitFor();
    await quote.getByText('This message was deleted').waitFor();
    // Hello, the deleted message and the reply: a deletion replaces the text but keeps the row.
    expect([await rows(sipho).count(), await rows(halima).count(), errors()]).toEqual([3, 3, []]);
  });

  test('a photo with a caption and a voice note reach the other side', async () => {
    const [chidi, yaw, errors] = await openBothSides('chidi', 'yaw');
    await pickFromGallery(chidi, 'public/demo/lagoon.jpg');
    await chidi.getByPlaceholder(/caption/i).fill('From the roof');
    await clickButton(chidi, 'Send selected media');
    const photo = row(yaw, 'From the roof').locator('img');
    // Stays 0 until the image file has loaded, so a broken image on the other side fails here.
    await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);

    const devices = await watchDevices(yaw);
    await startVoiceNote(yaw);
    // Sending is delayed until there is some recorded data, so that the note is not empty.
    await devices.waitForData();
    await clickButton(yaw, 'Send voice note');
    // A short note may be over before it can be seen playing, so the page records that playback started.
    await chidi.evaluate(() => {
      const { play } = HTMLAudioElement.prototype;
      // A regular function, because play needs the audio element as its this. The mark is set
      // after the promise fulfils, so a refused playback leaves none.
      HTMLAudioElement.prototype.play = function () {
        return play.call(this).then(() => document.body.setAttribute('data-played', ''));
      };
    });
    await clickButton(chidi, 'Play voice note');
    await chidi.locator('body[data-played]').waitFor({ state: 'attached' });
    expect(errors()).toEqual([]);
  });

  test('photos picked together are all shown at once, and arrive in order', async () => {
    const [yaw, fatou, errors] = await openBothSides('yaw', 'fatou');
    const released = Promise.withResolvers<void>();
    await yaw.route('**/conversations/*/media', (route) => released.promise.then(() => route.continue()));
    // A photo's URL contains its size.
    const sizes = ['600x800', '405x720', '720x405', '640x360', '192x192'];
    const files = ['demo/drummer', 'demo/dancer', 'demo/danfo', 'like_button_mascot', 'avatars/amara'];
    await pickFromGallery(yaw, ...files.map((file) => `public/${file}.jpg`));
    await clickButton(yaw, 'Send selected media');
    await expect.poll(() => tick(rows(yaw), 'Sending').count()).toBe(5);
    // A text is not held up by the photos: it reaches the other side while their uploads are still
    // blocked.
    await send(yaw, 'More tomorrow');
    await row(fatou, 'More tomorrow').waitFor();
    // dispatchEvent returns false when a listener cancels the event, which is how a page asks for
    // confirmation before it is left. That is expected while photos are unsent, and no longer once
    // they are through.
    const mayLeave = () => yaw.evaluate(() => window.dispatchEvent(new Event('beforeunload', { cancelable: true })));
    expect(await mayLeave()).toBe(false);

    released.resolve();
    const photos = rows(fatou).locator('img[src*="/media/"]');
    // Takes the part between the underscore and the dot: a name ending in _600x800.jpg gives
    // 600x800.
    const shown = () => photos.evaluateAll((images) => images.map((image) => /_(\d+x\d+)\./.exec(image.getAttribute('src') ?? '')?.[1]));
    await expect.poll(shown).toEqual(sizes);
    await expect.poll(mayLeave).toBe(true);
    expect(errors()).toEqual([]);
  });

  test('media that is being sent is still shown when its chat is opened again, only there, and arrives once', async () => {
    const { page, errors } = await visit();
    await startConversation(page, 'nneka', 'sipho');
    await startConversation(page, 'amara', 'sipho');
    await openFromInbox(page, 'sipho', 'nneka');
    const released = Promise.withResolvers<void>();
    await page.route('**/conversations/*/media', (route) => released.promise.then(() => route.continue()));
    // The second file waits for the first one.
    await pickFromGallery(page, 'public/demo/lagoon.jpg', 'public/demo/dancer.jpg');
    await clickButton(page, 'Send selected media');
    const sending = tick(rows(page), 'Sending');
    await expect.poll(() => sending.count()).toBe(2);

    const reopen = async (partner: RegExp) => {
      await clickButton(page, /^Back/);
      await page.getByRole('region', { name: 'Inbox' }).getByRole('button', { name: partner }).click();
      await row(page, 'Hello').waitFor();
    };
    await reopen(/^Amara/);
    // Hello alone: the pending photos belong to the other chat.
    expect(await rows(page).count()).toBe(1);
    await reopen(/^Nneka/);
    // The width is 0 if a blob URL has been revoked or has not loaded yet. 600 and 405 also show
    // that the two photos kept their order.
    const widths = () =>
      rows(page)
        .locator('img[src^="blob:"]')
        .evaluateAll((images) => images.map((image) => Object(image).naturalWidth));
    await expect.poll(widths).toEqual([600, 405]);

    released.resolve();
    await expect.poll(() => tick(rows(page), /^(Sent|Read)$/).count()).toBe(2);
    // Hello and two photos. A photo that was listed both as pending and as sent would raise the
    // count.
    expect([await rows(page).count(), await sending.count(), errors]).toEqual([3, 0, []]);
  });

  test('an account switch in another tab closes a chat that was opened from a profile', async () => {
    const { page, errors } = await visit();
    // A page in the same context shares localStorage with the first, as two tabs of one browser
    // do.
    const other = await page.context().newPage();
    await other.goto(page.url());
    await openApp(page, '/@amara', 'kwame');
    await clickButton(page, 'Message');
    await composer(page).waitFor();
    await openApp(other, '/', 'tobi');
    await page.getByRole('region', { name: 'Inbox' }).waitFor();
    expect(errors).toEqual([]);
  });

  test('the banner of a lost network covers neither the newest message nor the composer', async () => {
    const { page, errors } = await visit();
    // On "localhost" the app assumes that it is online.
    await page.goto(page.url().replace('localhost', '127.0.0.1'));
    const say = await startConversation(page, 'chidi', 'zainab');
    for (let number = 1; number <= 20; number += 1) await say(`Number ${number}.`);
    await openFromInbox(page, 'zainab', 'chidi');
    await page.context().setOffline(true);
    const banner = page.getByRole('status').filter({ hasText: 'You are offline' });
    await banner.waitFor();
    // toJSON turns the rectangle into plain data, which can be passed out of the page.
    const edges = (element: Locator) => element.evaluate((node) => node.getBoundingClientRect().toJSON());
    const isClear = async () => {
      const [message, { top, bottom }, field] = await Promise.all([rows(page).last(), banner, composer(page)].map(edges));
      // From top to bottom: message, banner, field. With a message ending at 700 and a banner from
      // 700 to 740, the field may begin at 740 or lower.
      return message.bottom <= top && bottom <= field.top;
    };
    await expect.poll(isClear).toBe(true);
    expect(errors).toEqual([]);
  });

  test('a first message waits until its conversation can be opened', async () => {
    const { page, errors } = await visit();
    const fatou = await apiAs(page, 'fatou');
    // The page requests a conversation by the partner's user id, which is looked up through the
    // API.
    const opening = `**/api/messages/conversations/${(await fatou('GET', '/api/auth/me')).user.id}`;
    await page.route(opening, (route) => route.abort());
    await openApp(page, '/@fatou', 'nneka');
    await clickButton(page, 'Message');
    await seeToast(page, 'Could not connect to this conversation. Please try again.');
    await send(page, 'Are you there?');
    await tick(row(page, 'Are you there?'), 'Sending').waitFor();

    await page.unroute(opening);
    await tick(row(page, 'Are you there?'), 'Sent').waitFor();
    // Read as fatou, so it shows that the server has the message and lists its conversation first.
    expect((await fatou('GET', '/api/messages/conversations'))[0]).toMatchObject({ last_message_text: 'Are you there?' });
    expect(errors).toEqual([]);
  });

  test('lines typed without a network arrive once and in order, also after a lost response and a reload', async () => {
    const [kwame, lindiwe, errors] = await openBothSides('kwame', 'lindiwe');
    const sends = '**/conversations/*/messages';
    const type = async (lines: string[]) => {
      for (const line of lines) await send(kwame, line);
    };
    let failures = 0;
    // Counts failed posts of messages alone; other requests may also fail while offline.
    kwame.on('requestfailed', (request) => {
      if (request.method() === 'POST' && request.url().endsWith('/messages')) failures += 1;
    });
    const lines = ['One', 'Two', 'Three', 'Four', 'Five'];
    await kwame.context().setOffline(true);
    await type(lines);
    await expect.poll(() => failures).toBeGreaterThan(2);
    await kwame.context().setOffline(false);
    await row(lindiwe, 'Five').waitFor();

    const more = ['Six', 'Seven', 'Eight', 'Nine', 'Ten'];
    // Only the first one arrives, because the others wait for its response.
    await kwame.route(sends, async (route) => {
      // The server receives the message, then the abort hides its response, so the sender sees a
      // failure for a message that has arrived.
      await route.fetch();
      // The reload may have cancelled the request.
      await route.abort().catch(() => {});
    });
    await type(more);
    await row(lindiwe, 'Six').waitFor();
    await openFromInbox(kwame, 'kwame', 'lindiwe');
    // Six is no longer pending although its response was lost; Seven to Ten still wait in the
    // reloaded page.
    await expect.poll(() => tick(rows(kwame), 'Sending').count()).toBe(4);
    await kwame.unroute(sends);
    await row(lindiwe, 'Ten').waitFor();
    for (const page of [kwame, lindiwe]) {
      const texts = () => rows(page).locator('.whitespace-pre-wrap').allInnerTexts();
      // An exact list, so a repeated Six or a line out of order fails on either side.
      await expect.poll(texts).toEqual(['Hello', ...lines, ...more]);
    }
    expect(errors()).toEqual([]);
  });

  test('"Log Out" asks before it discards messages that were not sent', async () => {
    const { page, errors } = await visit();
    await startConversation(page, 'tobi', 'lindiwe');
    await openFromInbox(page, 'lindiwe', 'tobi');
    // Blocks sending alone; requests with other methods to the same address go through.
    await page.route('**/conversations/*/messages', (route) => (route.request().method() === 'POST' ? route.abort() : route.continue()));
    for (const text of ['Meet me', 'at the kiosk']) await send(page, text);
    await clickButton(page, 'Back');
    await openSettings(page);
    await clickButton(page, 'Log Out');
    const question = page.getByRole('alertdialog', { name: '2 messages have not been sent. Log out and discard them?' });
    await question.getByRole('button', { name: 'Log Out' }).click();
    await seeToast(page, /^Securely logged out/);
    // Serialises the whole storage, so the discarded text is found under whichever key it may have
    // been kept.
    expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('kiosk');
    expect(errors).toEqual([]);
  });

  test('300 messages can be scrolled through without a jump, and searched', async () => {
    const { page, errors } = await visit();
    const say = await startConversation(page, 'halima', 'zainab');
    for (let number = 1; number <= 300; number += 1) await say(`Number ${number}.`);
    await openApp(page, '/', 'zainab');
    await clickButton(page, /^Messages/);
    await page
      .getByRole('region', { name: 'Inbox' })
      .getByRole('button', { name: /^Halima/ })
      .click();

    const measured = Promise.withResolvers<void>();
    // Requests for earlier messages are held until the position has been measured; otherwise those
    // messages could be inserted before the measurement.
    await page.route(/[?&]before=/, (route) => measured.promise.then(() => route.continue()));
    const topOf = (text: string) => row(page, text).evaluate((element) => Math.round(element.getBoundingClientRect().top));
    await rows(page).first().scrollIntoViewIfNeeded();
    const before = await topOf('Number 201.');
    measured.resolve();
    await row(page, 'Number 102.').waitFor();
    // Earlier messages were added above this one, and its place on the screen must be the same to
    // the pixel.
    expect(await topOf('Number 201.')).toBe(before);

    await chooseFromMenu(page, 'Search');
    // Hello is the oldest of 301 messages, outside the newest ones that are searched first, and it
    // is found in spite of the lower-case h.
    await page.getByLabel('Search in this conversation').fill('hello');
    await page.getByText(/^Searched the newest \d+ messages$/).waitFor();
    await clickButton(page, 'Search earlier messages');
    await row(page, 'Hello').waitFor();
    expect(await rows(page).count()).toBe(1);

    await row(page, 'Hello').click();
    await row(page, 'Number 300.').waitFor();
    // A positive top means that the message is below the upper edge of the screen; after the jump
    // to the newest messages it is negative, so above that edge.
    await expect.poll(() => topOf('Hello')).toBeGreaterThan(0);
    await clickButton(page, 'Scroll to the newest messages');
    await expect.poll(() => topOf('Hello')).toBeLessThan(0);
    expect(errors).toEqual([]);
  });

  test('a double tap sends once, and does not start the microphone', async () => {
    const [fatou, wanjiru, errors] = await openBothSides('fatou', 'wanjiru');
    // The handle keeps the array inside the page, where later calls add to it; jsonValue reads it
    // at the end. The replacement rejects, so a stray call is recorded without a microphone being
    // opened.
    const microphone = await fatou.evaluateHandle(() => {
      const requests: unknown[] = [];
      navigator.mediaDevices.getUserMedia = (constraints) => {
        requests.push(constraints);
        return Promise.reject(new Error('Denied'));
      };
      return requests;
    });
    await composer(fatou).fill('Once');
    await fatou.getByRole('button', { name: 'Send Message' }).dblclick();
    const chip = fatou.getByRole('button', { name: /^Thanks/ });
    await chip.dblclick();
    await send(fatou, 'The end');
    await row(wanjiru, 'The end').waitFor();
    // Hello, Once, the thanks and The end. The last one is sent to mark the point by which
    // duplicates should have arrived.
    expect([await rows(wanjiru).count(), await microphone.jsonValue(), errors()]).toEqual([4, [], []]);
  });

  test('the keyboard reaches the message field and the actions of a message, and never loses the focus', async () => {
    const { page, errors } = await visit();
    await startConversation(page, 'lindiwe', 'yaw');
    await openFromInbox(page, 'yaw', 'lindiwe');
    // Waits for an element that has this role and name and also the focus, as the focus may move a
    // moment after the key press.
    const focused = (role: 'button' | 'textbox' | 'article', name: string) =>
      page.getByRole(role, { name, exact: true }).and(page.locator(':focus')).waitFor();
    await page.getByRole('heading', { level: 1 }).and(page.locator(':focus')).waitFor();
    await page.keyboard.press('Tab');
    await focused('button', 'Write a message');
    await page.keyboard.press('Enter');
    await focused('textbox', 'Message');
    await page.keyboard.type('By keyboard');
    // press focuses the button first, so the focus has to be returned to the field after sending.
    await page.getByRole('button', { name: 'Send Message' }).press('Enter');
    await focused('textbox', 'Message');

    await tick(row(page, 'By keyboard'), 'Sent').waitFor();
    const selectRow = () => row(page, 'By keyboard').getByRole('button', { name: 'Select message' }).press('Enter');
    const toolbar = page.getByRole('toolbar', { name: 'Selected message' });
    await selectRow();
    await focused('button', 'Cancel Selection');
    await toolbar.getByRole('button', { name: 'React' }).press('Enter');
    // Chooses the reaction that has the focus after React was opened, without moving to another.
    await page.keyboard.press('Enter');
    await focused('article', 'You');
    await selectRow();
    await toolbar.getByRole('button', { name: 'Reply' }).press('Enter');
    await focused('textbox', 'Message');
    // The two parts of the description are joined without a space because textContent adds none
    // between elements.
    expect(await composer(page).evaluate((field) => field.ariaDescribedByElements?.[0]?.textContent)).toBe('Replying to YouBy keyboard');
    await page.getByRole('button', { name: 'Cancel Reply' }).press('Enter');
    await focused('textbox', 'Message');
    expect(errors).toEqual([]);
  });

  test('"Tip" sends real money, and the partner is told', async () => {
    const [{ page: kwame, errors }, { page: amara }] = await Promise.all([visit(), visit()]);
    await openApp(kwame, '/@amara', 'kwame');
    await clickButton(kwame, 'Message');
    await clickButton(kwame, 'Tip');
    await kwame.getByRole('dialog', { name: 'Tip to Amara Okafor' }).getByLabel('Custom amount').fill('321');
    await clickButton(kwame, 'Authorize Tip • ₦321');
    await enterPin(kwame, 'WALLET PIN AUTHORIZATION', WALLET_PIN);
    // Amara signs in after the PIN was entered, so the tip has to show up in notifications that
    // she opens later.
    await openApp(amara, '/', 'amara');
    await clickButton(amara, /^Notifications/);
    await amara
      .getByRole('dialog')
      .getByText(/sent you a ₦321 tip/)
      .waitFor();
    expect(errors).toEqual([]);
  });

  test('"View profile" opens the partner, and a message notification its conversation', async () => {
    const { page, errors } = await visit();
    await startConversation(page, 'yaw', 'zainab');
    await openFromInbox(page, 'zainab', 'yaw');
    // Set up before the menu is used, or a fast response could be missed.
    const profile = page.waitForResponse('**/api/auth/profile/*');
    await chooseFromMenu(page, 'View profile');
    expect(await (await profile).json()).toMatchObject({ data: { user: { username: 'yaw' } } });
    await page.getByRole('button', { name: 'Message', exact: true }).waitFor();
    await clickButton(page, 'Home');
    await clickButton(page, /^Notifications/);
    const notification = page.getByRole('dialog').getByRole('button', { name: /^yaw sent you a message/ });
    await notification.click();
    await row(page, 'Hello').waitFor();
    // Going back in the browser's history leads from the chat to the open notifications again.
    await page.goBack();
    await notification.waitFor();
    expect(errors).toEqual([]);
  });

  test('back from a profile returns to the chat that it was opened from, with its draft', async () => {
    const { page, errors } = await visit();
    await startConversation(page, 'wanjiru', 'lindiwe');
    await openApp(page, '/@amara', 'lindiwe');
    await clickButton(page, 'Message');
    const chatWith = (name: string) => page.getByRole('region', { name: `Conversation with ${name}` });
    // Leaves the chat that was opened from a profile, so that the next one is opened from the
    // inbox and its own way back is tested.
    await chatWith('Amara').getByRole('button', { name: 'Back' }).click();
    await page
      .getByRole('region', { name: 'Inbox' })
      .getByRole('button', { name: /^Wanjiru/ })
      .click();
    await composer(page).fill('For your eyes only');
    await chooseFromMenu(page, 'View profile');
    await page.getByRole('button', { name: 'Message', exact: true }).waitFor();
    await clickButton(page, 'Back');
    await chatWith('Wanjiru').waitFor();
    expect([await composer(page).inputValue(), errors]).toEqual(['For your eyes only', []]);
  });

  test('messages keep arriving after the socket has dropped', async () => {
    const { page, errors } = await visit();
    const say = await startConversation(page, 'tobi', 'kwame');
    const sockets: WebSocketRoute[] = [];
    // Registered before the app opens its sockets. connectToServer passes the messages on in both
    // directions, so the connection works as usual until it is closed.
    await page.routeWebSocket(/\/api\/messages\/realtime\?/, (socket) => {
      socket.connectToServer();
      sockets.push(socket);
    });
    await openFromInbox(page, 'kwame', 'tobi');
    // The inbox's socket and the conversation's.
    await expect.poll(() => sockets.length).toBe(2);
    await say('Over the socket');
    await row(page, 'Over the socket').waitFor();

    // Ticket requests are blocked before the sockets are closed; the other way round, the app
    // could reconnect at once.
    await page.route('**/api/messages/realtime*ticket', (route) => route.abort());
    await Promise.all(sockets.map((socket) => socket.close()));
    // A request that was already in flight could fetch the first one.
    for (const text of ['By polling', 'And again']) {
      await say(text);
      await row(page, text).waitFor();
    }
    // Still two sockets, so the last messages came without a new connection.
    expect([sockets.length, errors]).toEqual([2, []]);
  });

  test('a message can be reported, and a block ends the conversation for both', async () => {
    const [sipho, kwame, errors] = await openBothSides('sipho', 'kwame');
    // Called before the click that submits, so that the response cannot be missed, and awaited
    // after it.
    const nextReport = () => kwame.waitForResponse(/\/messages\/msg_\w+\/report$/).then((response) => response.json());
    await select(kwame, row(kwame, 'Hello'));
    // Sipho wrote this message, so kwame is not offered its deletion.
    expect(await kwame.getByRole('button', { name: 'Delete' }).count()).toBe(0);
    await clickButton(kwame, 'Report message');
    await kwame.getByText('Scam or fraud').click();
    const reported = nextReport();
    await clickButton(kwame, 'Submit report');
    expect((await reported).data.reported).toBe(true);

    await send(sipho, 'Buy my goat');
    await row(kwame, 'Buy my goat').waitFor();
    await kwame.getByTitle('Contact Info').click();
    const reportedAgain = nextReport();
    await clickButton(kwame, /^Block & Report Sipho/);
    await clickButton(kwame, 'Block & Report');
    expect((await reportedAgain).data.reported).toBe(true);
    await kwame.getByText('This conversation is unavailable.').waitFor();

    // The other side is not told. It finds out when its thread next reloads, as on returning to the tab.
    await sipho.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await sipho.getByText('This conversation is unavailable.').waitFor();
    expect([await composer(sipho).count(), await composer(kwame).count()]).toEqual([0, 0]);

    await select(sipho, row(sipho, 'Buy my goat'));
    // An earlier message can still be edited after the block; kwame's page is checked for the new
    // text once the block is lifted.
    await chooseFromMenu(sipho, 'Edit');
    await send(sipho, 'Sorry about the goat');
    await row(sipho, 'Sorry about the goat').getByText('Edited').waitFor();

    await clickButton(kwame, /^Unblock Sipho/);
    await row(kwame, 'Sorry about the goat').waitFor();
    await send(kwame, 'No goat, then');
    await tick(row(kwame, 'No goat, then'), 'Sent').waitFor();
    // As before, the tab is made to reload its thread, which now shows what was sent after the
    // block.
    await sipho.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await row(sipho, 'No goat, then').waitFor();
    expect(errors()).toEqual([]);
  });
});
