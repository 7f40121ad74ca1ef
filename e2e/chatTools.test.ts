/*
 * Sends photos, videos, stickers and recorded notes through the chat and checks what survives a
 * failure. The tests with a failure answer uploads with a 400, check that the user's media is
 * still there, then remove the route and send it without choosing or recording it again.
 * `sendWith` returns the message as the server stored it, so the checks do not depend on the page
 * alone. The recording tests also watch the devices: they wait for data before ending a note and
 * for the release afterwards.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { openFromInbox, pickFromGallery, row, rows, startConversation, startVoiceNote } from './testing/chat.ts';
import { watchDevices } from './testing/devices.ts';
import { clickButton, seeToast } from './testing/home.ts';

/**
 * The single star stands for one path segment, the conversation's id. The same pattern has to go
 * to `page.unroute`, because that is how the handler is found again.
 */
const UPLOADS = '**/conversations/*/media';

/**
 * Exact matching keeps "Send" from also finding "Send voice note". It has no effect on a regular
 * expression.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
/**
 * A key that has not been written yet reads as an empty list, so a test can poll it from the
 * start.
 */
const stored = (page: Page, key: string) => page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? '[]'), key);

const unsent = (page: Page) => page.getByRole('list', { name: 'Not sent' }).getByRole('listitem');

/**
 * Stays in force until the test calls `page.unroute(UPLOADS)`. Other requests, such as the one
 * that posts a message, still reach the server.
 */
const refuseUploads = (page: Page) => page.route(UPLOADS, (route) => route.fulfill({ status: 400, json: { success: false } }));

/** Clicks the button and waits until the server has stored a message, which it returns. */
async function sendWith(page: Page, name: string | RegExp) {
  // The wait starts before the click, so a quick response cannot slip past it. An upload is also a
  // POST, but its path ends in "/media" and does not match.
  const posted = page.waitForResponse((response) => response.request().method() === 'POST' && response.url().endsWith('/messages'));
  await clickButton(page, name);
  return (await (await posted).json()).data;
}

describeInBrowser('chat tools', serveDemo, ({ visit }) => {
  async function openChat(user: string, partner: string) {
    const { page, errors } = await visit();
    await startConversation(page, user, partner);
    await openFromInbox(page, user, partner);
    return { page, errors };
  }

  test('a failed gallery send keeps its file and caption, and the viewer never gives out the private link', async () => {
    const { page, errors } = await openChat('sipho', 'halima');
    await refuseUploads(page);
    await pickFromGallery(page, 'public/demo/parade.mp4');
    await clickButton(page, 'Edit Photo / Video');
    await page.getByRole('dialog', { name: 'Edit media' }).getByLabel('Caption').fill('The parade');
    await clickButton(page, 'Send Media');
    await seeToast(page, /^Media could not be sent\./);

    await page.unroute(UPLOADS);
    // Counting copes with several open dialogs, whereas `waitFor` rejects a locator that matches
    // more than one element.
    await expect.poll(() => page.locator('[role=dialog]').count()).toBe(0);
    await clickButton(page, /^Open Internal Gallery/);
    const sent = await sendWith(page, 'Send selected media');
    // The caption was typed before the refused upload and not again, so it has to come back with
    // the file.
    expect(sent.text).toBe('The parade');

    await row(page, 'The parade').getByRole('img', { name: 'Sent' }).waitFor();
    await clickButton(page, 'Play video');
    await clickButton(page, 'Favorite');
    await expect.poll(() => stored(page, 'kelumi_starred_media')).toEqual([sent.id]);
    // With `canShare` answering false, the page cannot hand a file to the system's share sheet,
    // and "Share" has to end in a download. The name checked below leaves room for digits and the
    // extension, so nothing of the media's address can show up in it.
    await page.evaluate(() => Object.assign(navigator, { canShare: () => false }));
    const [download] = await Promise.all([page.waitForEvent('download'), clickButton(page, 'Share')]);
    expect(download.suggestedFilename()).toMatch(/^media-\d+\.mp4$/);
    expect(errors).toEqual([]);
  });

  test('a photo is sent with the edits that the editor shows', async () => {
    const { page, errors } = await openChat('wanjiru', 'lindiwe');
    await pickFromGallery(page, 'public/demo/lagoon.jpg');
    await clickButton(page, 'Edit Photo / Video');
    await clickButton(page, 'Rotate Image');
    await sendWith(page, 'Send Media');
    const photo = rows(page).last().locator('img');
    // Measures the picture's own pixels, not its size on screen, so a rotation that was merely
    // styled in the editor would not pass. The size is 0 until the picture has loaded, hence the
    // poll.
    const size = () => photo.evaluate(({ naturalWidth, naturalHeight }: HTMLImageElement) => [naturalWidth, naturalHeight]);
    await expect.poll(size).toEqual([800, 600]);
    expect(errors).toEqual([]);
  });

  test('an own sticker is uploaded, and saving it from the thread keeps its bytes', async () => {
    const { page, errors } = await openChat('chidi', 'yaw');
    await clickButton(page, 'Toggle Emojis');
    await clickButton(page, 'Stickers');
    const [chooser] = await Promise.all([page.waitForEvent('filechooser'), clickButton(page, 'Create sticker')]);
    await chooser.setFiles('public/demo/hills.jpg');
    await page.getByText('My Custom (1)').waitFor();
    expect((await sendWith(page, 'Sticker')).mediaUrl).toContain('/api/messages/media/');

    await rows(page).locator('img[src*="/api/messages/media/"]').click();
    await clickButton(page, 'Add to Favorites');
    await button(page, 'Remove from Favorites').waitFor();
    // The favourite is a data URL, which carries the image itself, while the thread shows the
    // sticker from an address under "/api/messages/media/".
    expect([await stored(page, 'kelumi_favorite_stickers'), errors]).toEqual([[expect.stringMatching(/^data:image\//)], []]);
  });

  test('a voice note that fails or is interrupted can still be sent, and the microphone is released', async () => {
    const { page, errors } = await openChat('nneka', 'fatou');
    const devices = await watchDevices(page);
    await refuseUploads(page);
    await startVoiceNote(page);
    await devices.waitForData();
    await clickButton(page, 'Send voice note');
    await unsent(page).waitFor();
    await devices.waitForRelease();

    await startVoiceNote(page);
    await devices.waitForData();
    // Leaves the chat in the middle of the second recording, without pressing send. The note must
    // be kept and the microphone released all the same.
    await clickButton(page, /^Back/);
    await devices.waitForRelease();
    await page
      .getByRole('region', { name: 'Inbox' })
      .getByRole('button', { name: /^Fatou/ })
      .click();
    // One note comes from the refused upload and one from the interrupted recording.
    await expect.poll(() => unsent(page).count()).toBe(2);

    await page.unroute(UPLOADS);
    // Discarding one of the two notes leaves a single "Send" button, and the list can then
    // disappear once that note is sent.
    await button(page, 'Discard').first().click();
    // The container depends on what the browser can record, so either extension will do.
    expect((await sendWith(page, 'Send')).mediaUrl).toMatch(/\.(webm|m4a)\?/);
    await unsent(page).waitFor({ state: 'detached' });
    expect(errors).toEqual([]);
  });

  test('a video note survives a failed send, and without a camera no sample replaces it', async () => {
    const { page, errors } = await openChat('tobi', 'kwame');
    const devices = await watchDevices(page);
    await refuseUploads(page);
    await clickButton(page, /^Take Photo or Video/);
    await clickButton(page, 'Video Note');
    await clickButton(page, 'Start recording');
    await devices.waitForData();
    // The button is gone if the note has already ended by itself, after ten seconds.
    await page.evaluate(() => document.querySelector<HTMLElement>('[aria-label="Stop recording"]')?.click());
    await clickButton(page, /^Send Video Note/);
    await unsent(page).waitFor();
    await devices.waitForRelease();
    await page.unroute(UPLOADS);
    expect((await sendWith(page, 'Send')).mediaUrl).toMatch(/\.(mp4|webm)\?/);

    // Replaced after the first recording, which still needed a working camera.
    await page.evaluate(() => Object.assign(navigator.mediaDevices, { getUserMedia: () => Promise.reject(new Error('Denied')) }));
    await clickButton(page, /^Take Photo or Video/);
    // This button shows that the page has dealt with the refusal. Counting earlier could find no
    // sample simply because nothing had been drawn yet.
    await button(page, 'Take / Choose from Gallery').waitFor();
    expect([await button(page, 'Generate Demo Snap').count(), await button(page, 'Start recording').isDisabled(), errors]).toEqual([
      0,
      true,
      [],
    ]);
  });
});
