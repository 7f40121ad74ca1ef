import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './browser.ts';
import { cards, enter, join, press } from './home.ts';

const button = (place: Page | Locator, name: string | RegExp) => place.getByRole('button', { name });
const poll = (page: Page) => page.getByRole('region', { name: 'Poll' });

/** By its id, since the feed may put its cards into another order. */
async function cardOf(page: Page, card: Locator): Promise<Locator> {
  return page.locator(`#${await card.first().getAttribute('id')}`);
}

async function choose(page: Page, card: Locator, item: string): Promise<void> {
  await button(card, 'More options').click();
  await page.getByRole('menuitem', { name: item }).click();
}

describeInBrowser('the feed', serveDemo, ({ visit }) => {
  test('a like, a vote, a comment and a reply are there after a reload', async () => {
    const { page, errors } = await visit('/api/health');
    await join(page, 'new_reader');
    await enter(page, 'new_reader');
    const card = await cardOf(page, cards(page).filter({ has: poll(page) }));
    const likes = Number(await button(card, /^Like,/).textContent());
    await button(card, /^Like,/).click();
    await press(page, "let's support");
    await poll(page).getByRole('button').first().click();
    await card.getByText('Thanks for voting!').waitFor();

    await button(card, /^View \d+ comments/).click();
    await page.getByPlaceholder('Add a comment for').fill('By the window, always');
    await press(page, 'Post Comment');
    const comment = page.locator('[id^=comment-node-]').filter({ hasText: 'By the window, always' });
    await button(comment, 'Reply').click();
    await page.getByPlaceholder('Reply to @').fill('Even in the rain');
    await page.keyboard.press('Enter');
    await page.getByText('Even in the rain').waitFor();

    await page.reload();
    await button(card, /^Like,/)
      .and(page.locator('[aria-pressed=true]'))
      .filter({ hasText: `${likes + 1}` })
      .waitFor();
    await card.getByLabel('Your vote').waitFor();
    await button(card, /^View \d+ comments/).click();
    await comment.waitFor();
    await press(page, 'View 1 reply');
    await page.getByText('Even in the rain').waitFor();
    expect(errors).toEqual([]);
  });

  test('a repost and a quote stand on top, a report arrives, and whoever is muted stays away until it is taken back', async () => {
    const { page, errors } = await visit('/api/health');
    await enter(page, 'tobi');
    const card = await cardOf(page, cards(page).filter({ hasText: '@zainab' }));
    await button(card, /^Repost,/).click();
    await press(page, /^Repost Share/);
    await cards(page).first().getByText('Tobi Ade reposted').waitFor();
    await button(card, /^Repost,/).click();
    await press(page, /^Quote Add/);
    await page.getByLabel('Add your perspective').fill('My kind of landlord');
    await press(page, 'Publish Quote');
    await cards(page).first().getByText('My kind of landlord').waitFor();

    await choose(page, card, 'Report');
    await press(page, 'Submit Report');
    await page.getByText('Report submitted for review').waitFor();

    await choose(page, card, 'Mute post');
    await press(page, 'Undo');
    await card.waitFor();
    await choose(page, card, 'Mute post');
    await page.getByText('We will not show you posts from Zainab Bello again.').waitFor();
    await page.reload();
    await cards(page).first().waitFor();
    expect(await card.count()).toBe(0);
    expect(errors).toEqual([]);
  });

  test('what the server refuses is taken back, and the reader hears why', async () => {
    const { page, errors } = await visit('/api/health');
    await join(page, 'refused');
    await enter(page, 'refused');
    const card = await cardOf(page, cards(page).filter({ has: poll(page) }));
    let refusals = 0;
    await page.route(/\/api\/(posts|social)\//, (route) => {
      if (route.request().method() === 'GET' || route.request().postData()?.includes('"view"')) return route.continue();
      refusals += 1;
      return route.fulfill({ status: 403, json: { success: false, error: { code: 'FORBIDDEN', message: `Refusal ${refusals}.` } } });
    });
    let heard = 0;
    const refused = () => page.getByText(`Refusal ${++heard}.`).waitFor();
    const like = button(card, /^Like,/);
    const before = await like.textContent();

    await like.click();
    await refused();
    expect([await like.textContent(), await like.getAttribute('aria-pressed')]).toEqual([before, 'false']);
    await poll(page).getByRole('button').first().click();
    await refused();
    expect(await poll(page).getByRole('button').first().isEnabled()).toBe(true);
    await choose(page, card, 'Mute post');
    await refused();
    await card.waitFor();

    await choose(page, card, 'Report');
    await press(page, 'Submit Report');
    await refused();
    await press(page, 'Cancel');
    await button(card, /^View \d+ comments/).click();
    await page.getByPlaceholder('Add a comment for').fill('Still here');
    await press(page, 'Post Comment');
    await refused();
    expect(await page.getByPlaceholder('Add a comment for').inputValue()).toBe('Still here');
    await button(page, /^Reply$/)
      .first()
      .click();
    await press(page, 'Post Comment');
    await refused();
    expect(await page.getByPlaceholder('Reply to @').inputValue()).toBe('Still here');
    expect(refusals).toBe(6);
    expect(errors).toEqual([]);
  });

  test('a clip goes on in the viewer where the card left it, and back again', async () => {
    const { page, errors } = await visit('/api/health');
    await enter(page, 'amara');
    const card = await cardOf(page, cards(page).filter({ has: page.locator('video') }));
    const clip = card.locator('video');
    await clip.evaluate(async (video: HTMLVideoElement) => {
      video.scrollIntoView({ block: 'center' });
      await new Promise((resolve) => video.addEventListener('timeupdate', resolve, { once: true }));
      // It creeps, so that it stays in this second however slow the machine is.
      Object.assign(video, { playbackRate: 0.0625, currentTime: 2 });
      await new Promise((resolve) => video.addEventListener('seeked', resolve, { once: true }));
      const noteStart = ({ target }: Event) => {
        if (target instanceof HTMLVideoElement) target.dataset.startedAt ??= String(Math.floor(target.currentTime));
      };
      document.addEventListener('playing', noteStart, true);
    });
    // A tap on a page that has just been rolling would only stop it.
    await button(card, 'Open video').press('Enter');
    await expect.poll(() => page.getByRole('dialog').locator('video').getAttribute('data-started-at'), { timeout: 6000 }).toBe('2');
    expect(await clip.evaluate((video: HTMLVideoElement) => video.paused)).toBe(true);
    await clip.evaluate((video: HTMLVideoElement) => delete video.dataset.startedAt);
    await press(page, 'Back');
    await expect.poll(() => clip.getAttribute('data-started-at'), { timeout: 6000 }).toBe('2');
    expect(errors).toEqual([]);
  });

  test("what is done in a picture's viewer shows on its card, and a new comment shows in any order", async () => {
    const { page, errors } = await visit('/api/health');
    await enter(page, 'yaw');
    const card = await cardOf(page, cards(page).filter({ hasText: 'Eleven kilometres' }));
    await button(card, 'Open picture').press('Enter');
    const reply = page.getByPlaceholder('Post your reply...');
    for (const text of ['One', 'Two', 'Three']) {
      await reply.fill(text);
      await reply.press('Enter');
      await expect.poll(() => reply.inputValue(), { timeout: 6000 }).toBe('');
    }
    await press(page, 'Comments, 5');
    await press(page, 'Oldest');
    await page.getByPlaceholder('Add a comment for').fill('Behind the first four');
    await press(page, 'Post Comment');
    await page.getByText('Behind the first four').waitFor();
    await press(page, 'Close comments');
    await button(page, 'Comments, 6').waitFor();

    await press(page, 'Share');
    await press(page, 'Not interested');
    await press(page, 'Undo');
    await button(card, 'View 6 comments').waitFor();
    expect(errors).toEqual([]);
  });

  test('an own post is edited, deleted and restored; once deleted, a search does not bring it back', async () => {
    const { page, errors } = await visit('/api/health');
    await enter(page, 'fatou');
    const card = await cardOf(page, cards(page).filter({ hasText: 'Twenty-one strings' }));
    await choose(page, card, 'Edit post');
    await page.getByLabel('Caption').fill('Twenty strings now');
    await press(page, 'Save changes');
    await choose(page, card, 'Delete post');
    await press(page, 'Delete post');
    await press(page, 'Undo');
    await page.getByText('Post restored').waitFor();
    await page.reload();
    await card.getByText('Twenty strings now').waitFor();

    await choose(page, card, 'Delete post');
    await press(page, 'Delete post');
    await page.getByText('Post deleted').waitFor();
    await page.getByPlaceholder('Search').fill('xylophone');
    await page.getByText('No posts match that search yet.').waitFor({ state: 'attached' });
    await page.getByPlaceholder('Search').fill('');
    await cards(page).first().waitFor({ state: 'attached' });
    expect(await card.count()).toBe(0);
    expect(errors).toEqual([]);
  });
});
