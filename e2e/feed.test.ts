/*
 * Drives the feed as readers, guests and authors use it: reactions, comments, reposts, mutes,
 * deletions and video playback. A test usually finds a card by its text, fixes it by id with
 * `cardOf`, and then acts on it through the button and menu helpers. Since the page can show a
 * change before the server has stored it, some tests ask the API through `apiAs` as well, or
 * reload. Refusals, failed media and a special feed are produced by intercepting requests, which
 * leaves the server's data alone.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { apiAs, cards, clickButton, createAccount, openHome, reloadHome, seeToast } from './testing/home.ts';
import { press } from './testing/wizard.ts';

/**
 * The name matches as a substring, so a short text also finds longer labels. Where that matters,
 * pass a regular expression such as `/^Reply$/`, or narrow the scope to a card.
 */
const button = (scope: Page | Locator, name: string | RegExp) => scope.getByRole('button', { name });
const poll = (page: Page) => page.getByRole('region', { name: 'Poll' });

/** Locates the card by id, since the feed may reorder its cards. */
async function cardOf(page: Page, card: Locator): Promise<Locator> {
  // Reading the id waits for the card to appear. The locator returned no longer depends on the
  // card's text or poll, so it still fits after an edit, a vote or a reload.
  return page.locator(`#${await card.first().getAttribute('id')}`);
}

async function chooseMenuItem(page: Page, card: Locator, item: string): Promise<void> {
  // The menu button belongs to the card, but the opened menu is searched for in the whole page,
  // which is why both are parameters.
  await button(card, 'More options').click();
  await page.getByRole('menuitem', { name: item }).click();
}

describeInBrowser('the feed', serveDemo, ({ visit }) => {
  test('a like, a vote, a comment and a reply survive a reload', async () => {
    const { page, errors } = await visit();
    await createAccount(page, 'new_reader');
    await openHome(page, 'new_reader');
    const card = await cardOf(page, cards(page).filter({ has: poll(page) }));
    // The starting count is read from the page, so the test does not depend on how many likes the
    // demo data contains.
    const likes = Number(await button(card, /^Like,/).textContent());
    await button(card, /^Like,/).click();
    await clickButton(page, "let's support");
    await poll(page).getByRole('button').first().click();
    await card.getByText('Thanks for voting!').waitFor();

    await button(card, /^View \d+ comments/).click();
    await page.getByPlaceholder('Add a comment for').fill('By the window, always');
    await clickButton(page, 'Post Comment');
    // A locator is evaluated at each use, so the same one finds the saved comment again after the
    // reload.
    const comment = page.locator('[id^=comment-node-]').filter({ hasText: 'By the window, always' });
    await button(comment, 'Reply').click();
    await page.getByPlaceholder('Reply to @').fill('Even in the rain');
    await page.keyboard.press('Enter');
    // Among the comments, because the field matches the text too until the reply is saved.
    await page.locator('[id^=comment-node-]').getByText('Even in the rain').waitFor();

    await reloadHome(page);
    // One element has to meet three conditions: the label, the pressed state and a count one above
    // the start. The reload has discarded the page's own state, so these come from what was
    // stored.
    await button(card, /^Like,/)
      .and(page.locator('[aria-pressed=true]'))
      .filter({ hasText: `${likes + 1}` })
      .waitFor();
    await card.getByLabel('Your vote').waitFor();
    await button(card, /^View \d+ comments/).click();
    await comment.waitFor();
    // After the reload the reply is folded away under its comment and has to be opened first.
    await clickButton(page, 'View 1 reply');
    await page.getByText('Even in the rain').waitFor();
    expect(errors).toEqual([]);
  });

  test('a repost and a quote appear first, a report is submitted, and a mute can be undone or survives a reload', async () => {
    const { page, errors } = await visit();
    await openHome(page, 'tobi');
    // The id matters here, because the repost and the quote made below may show the same author
    // and would match the text as well.
    const card = await cardOf(page, cards(page).filter({ hasText: '@zainab' }));
    await button(card, /^Repost,/).click();
    await clickButton(page, /^Repost Share/);
    await cards(page).first().getByText('Tobi Ade reposted').waitFor();
    await button(card, /^Repost,/).click();
    await clickButton(page, /^Quote Add/);
    await page.getByLabel('Add your perspective').fill('My kind of landlord');
    await clickButton(page, 'Publish Quote');
    await cards(page).first().getByText('My kind of landlord').waitFor();
    const quote = page.locator('[id^=post-card-quote_]');
    await chooseMenuItem(page, quote, 'Remove from feed');
    await quote.waitFor({ state: 'detached' });

    await chooseMenuItem(page, card, 'Report');
    await clickButton(page, 'Submit Report');
    await page.getByText('Report submitted for review').waitFor();

    // Muting is optimistic, so the page shows it before the server has stored it.
    const tobi = await apiAs(page, 'tobi');
    // Asks the server about the relationship, not the page.
    const isMuted = async () => (await tobi('GET', '/api/social/relationship/zainab')).muted;
    await chooseMenuItem(page, card, 'Mute post');
    await expect.poll(isMuted).toBe(true);
    await clickButton(page, 'Undo');
    await card.waitFor();
    await expect.poll(isMuted).toBe(false);
    await chooseMenuItem(page, card, 'Mute post');
    await page.getByText('We will not show you posts from Zainab Bello again.').waitFor();
    // A reload before the server has stored the mute could bring the posts back, so the test waits
    // for it first.
    await expect.poll(isMuted).toBe(true);
    await reloadHome(page);
    // `count` does not wait. Without a visible first card, the zero below could simply mean that
    // the feed had not loaded.
    await cards(page).first().waitFor();
    expect(await card.count()).toBe(0);
    expect(errors).toEqual([]);
  });

  test('a like and a comment on a repost go to the original, and a draft survives closing the comments', async () => {
    const { page, errors } = await visit();
    await createAccount(page, 'reposter');
    await openHome(page, 'reposter');
    const original = await cardOf(page, cards(page).filter({ hasText: '@sipho' }));
    // The element's id is the post's id with a prefix, and the API wants it without.
    const originalId = (await original.getAttribute('id'))?.replace('post-card-', '');
    await button(original, /^Repost,/).click();
    await page.getByText('Only you see your reposts and quotes').waitFor();
    await clickButton(page, /^Repost Share/);
    const repost = page.locator('[id^=post-card-repost_]');
    await button(repost, /^Like,/).click();
    await clickButton(page, "let's support");

    const draft = page.getByPlaceholder('Add a comment for');
    await button(repost, /^View \d+ comments/).click();
    await draft.fill('Seen on my own repost');
    await clickButton(page, 'Close comments');
    await draft.waitFor({ state: 'detached' });
    // Nothing is typed after reopening, so the comment that gets posted is the draft from before
    // the comments were closed.
    await button(repost, /^View \d+ comments/).click();
    await clickButton(page, 'Post Comment');
    await button(page.locator('[id^=comment-node-]').filter({ hasText: 'Seen on my own repost' }), 'More comment options').click();
    // This is the reader's own comment, for which the menu offers a single entry. The poll gives
    // the menu time to open.
    await expect.poll(() => page.getByRole('menuitem').allTextContents()).toEqual(['Copy text']);

    const api = await apiAs(page, 'reposter');
    const { comments } = await api('GET', `/api/posts/${originalId}/engagement`);
    // The comment was written on the repost but is read from the original, where it must be the
    // last in the list.
    expect(comments.at(-1).commentText).toBe('Seen on my own repost');
    // The account is new, so its liked posts must be exactly one, the original and not the repost.
    await expect.poll(async () => (await api('GET', '/api/posts/liked')).posts).toMatchObject([{ id: originalId }]);
    expect(errors).toEqual([]);
  });

  test('a guest who taps what needs an account reads why, keeps their text and reads on', async () => {
    const { page, errors } = await visit();
    // Opening the page without a username makes the visitor a guest.
    await openHome(page);
    const card = await cardOf(page, cards(page).filter({ hasText: '@zainab' }));
    const draft = page.getByPlaceholder('Add a comment for');
    for (const [name, notice] of [
      ['Save post', 'Sign in to save posts to your bookmarks.'],
      [/^Repost,/, 'Sign in to repost.'],
      [/^Tip /, 'Sign in to send tips.'],
    ] as const) {
      await button(card, name).click();
      await seeToast(page, notice);
    }
    await button(card, /^View \d+ comments/).click();
    await button(page, /^Like comment/)
      .first()
      .click();
    await seeToast(page, 'Sign in to like comments.');
    await draft.fill('Hello');
    await clickButton(page, 'Post Comment');
    await seeToast(page, 'Sign in to comment.');
    // The refused comment must stay in the field, so that the guest does not have to type it
    // again.
    expect(await draft.inputValue()).toBe('Hello');
    await clickButton(page, 'Close comments');

    await button(card, /@zainab/).click();
    await clickButton(page, 'Follow');
    await seeToast(page, 'Sign in to follow people.');
    await button(page, /Followers$/).click();
    await seeToast(page, 'Sign in to see this list.');
    // Tapping the follower count as a guest must show the notice alone, without opening a list or
    // any other dialog.
    expect(await page.getByRole('dialog').count()).toBe(0);
    expect(errors).toEqual([]);
  });

  test('a picture or video that fails to load says so, in the card and in the viewer', async () => {
    const { page, errors } = await visit();
    // The server answers, but without the file. The next test covers the other case, in which no
    // answer arrives at all.
    await page.route('**/api/posts/media/**', (route) => route.fulfill({ status: 404 }));
    await openHome(page, 'chidi');
    for (const [caption, kind] of [
      ['Eleven kilometres', 'picture'],
      ['The band is ready', 'video'],
    ]) {
      const card = await cardOf(page, cards(page).filter({ hasText: caption }));
      const open = button(card, `Open ${kind}`);
      // The first scroll brings the card near the viewport so that its media can mount, and the
      // second centres the media itself.
      await card.scrollIntoViewIfNeeded();
      await open.evaluate((element) => element.scrollIntoView({ block: 'center' }));
      await card.getByText(`This ${kind} could not be loaded.`).waitFor();
      await open.press('Enter');
      await page.getByRole('dialog').getByText(`This ${kind} could not be loaded.`).waitFor();
      await clickButton(page, 'Close');
      await page.getByRole('dialog').waitFor({ state: 'detached' });
    }
    expect(errors).toEqual([]);
  });

  test('a picture that a weak network failed to load appears later', async () => {
    const { page } = await visit();
    const pictures = '**/api/posts/media/**';
    // Aborting looks like a broken connection to the page, unlike the 404 above.
    await page.route(pictures, (route) => route.abort());
    await openHome(page, 'chidi');
    const card = await cardOf(page, cards(page).filter({ hasText: 'Eleven kilometres' }));
    await card.getByText('This picture could not be loaded.').waitFor();
    // From here on the test touches nothing, so the card has to try again by itself for the
    // picture to appear.
    await page.unroute(pictures);
    await card.getByText('This picture could not be loaded.').waitFor({ state: 'detached' });
    await card.getByRole('img', { name: /^Content from/ }).waitFor();
  });

  test("rejected actions are rolled back and show the server's message", async () => {
    const { page, errors } = await visit();
    await createAccount(page, 'refused');
    await openHome(page, 'refused');
    const card = await cardOf(page, cards(page).filter({ has: poll(page) }));
    // Numbers the refusals, so that each message on the page can be traced to one action: the like
    // gets "Refusal 1.", the vote "Refusal 2.", and so on.
    let rejections = 0;
    await page.route(/\/api\/(posts|social)\//, (route) => {
      // Reads and view reports go through. A view is reported without the reader's doing, and
      // counting it would shift the numbers.
      if (route.request().method() === 'GET' || route.request().postData()?.includes('"view"')) return route.continue();
      rejections += 1;
      return route.fulfill({ status: 403, json: { success: false, error: { code: 'FORBIDDEN', message: `Refusal ${rejections}.` } } });
    });
    let shown = 0;
    // Waits for the next number in turn. An action that sent two requests, or none, would put the
    // two counters out of step and fail a later wait.
    const expectRejection = () => page.getByText(`Refusal ${++shown}.`).waitFor();
    const like = button(card, /^Like,/);
    const before = await like.textContent();

    await like.click();
    await expectRejection();
    // Both the count and the pressed state have to return to what they were before the click.
    await expect.poll(async () => [await like.textContent(), await like.getAttribute('aria-pressed')]).toEqual([before, 'false']);
    await poll(page).getByRole('button').first().click();
    await expectRejection();
    // The option must be open for voting again after the refusal.
    await expect.poll(() => poll(page).getByRole('button').first().isEnabled()).toBe(true);
    await chooseMenuItem(page, card, 'Mute post');
    await expectRejection();
    await card.waitFor();

    await chooseMenuItem(page, card, 'Report');
    await clickButton(page, 'Submit Report');
    await expectRejection();
    await clickButton(page, 'Cancel');
    await button(card, /^View \d+ comments/).click();
    await page.getByPlaceholder('Add a comment for').fill('Still here');
    await clickButton(page, 'Post Comment');
    await expectRejection();
    expect(await page.getByPlaceholder('Add a comment for').inputValue()).toBe('Still here');
    await button(page, /^Reply$/)
      .first()
      .click();
    await clickButton(page, 'Post Comment');
    await expectRejection();
    // The text refused as a comment stays in the field when it turns into a reply, and it also
    // survives the refusal of that reply.
    expect(await page.getByPlaceholder('Reply to @').inputValue()).toBe('Still here');
    // Like, vote, mute, report, comment and reply make six.
    expect(rejections).toBe(6);
    expect(errors).toEqual([]);
  });

  test('a video with sound pauses under whatever covers the screen, and then goes on', async () => {
    const { page, errors } = await visit();
    await openHome(page, 'tobi');
    const card = await cardOf(page, cards(page).filter({ hasText: 'The band is ready' }));
    await card.scrollIntoViewIfNeeded();
    const clip = card.locator('video');
    await clip.evaluate((video) => video.scrollIntoView({ block: 'center' }));
    await button(card, 'Unmute').press('Enter');
    // Both conditions count, because a muted video that goes on playing would not show whether the
    // sound came back.
    const isAudible = () => clip.evaluate((video: HTMLVideoElement) => !video.paused && !video.muted);
    await expect.poll(isAudible).toBe(true);

    // A click would scroll to the button.
    const open = (name: string) => button(page, name).dispatchEvent('click');
    // Each entry pairs a name for the failure message with the way to cover the screen. The search
    // opens on focus, the others through a button.
    const layers: [string, () => Promise<unknown>][] = [
      ['Notifications', () => open('Notifications')],
      ['the journal', () => open('Editorial')],
      ['Rooms', () => open('Kelumi Rooms')],
      ['the search', () => page.getByPlaceholder('Search').focus()],
      ['Create', () => open('Create')],
    ];
    for (const [name, show] of layers) {
      await show();
      await expect.poll(isAudible, { message: name }).toBe(false);
      // Create can be covered in turn by the camera. Closing the camera must not start the video,
      // as Create is still open, so this layer needs two presses of Escape: one here and one
      // below.
      if (name === 'Create') {
        await press(page, 'Camera');
        await page.getByLabel('Camera preview').waitFor();
        expect(await isAudible()).toBe(false);
        await page.keyboard.press('Escape');
        await page.getByLabel('Camera preview').waitFor({ state: 'detached' });
      }
      await page.keyboard.press('Escape');
      await expect.poll(isAudible, { message: `after ${name}` }).toBe(true);
    }
    expect(errors).toEqual([]);
  });

  test('at every stop of a slow scroll, the most visible video plays, and no other', async () => {
    const { page, errors } = await visit();
    const { posts } = await (await apiAs(page, 'tobi'))('GET', '/api/posts/feed?limit=50');
    const clip = posts.find(({ caption }: { caption: string }) => caption.includes('The band is ready'));
    // Eight copies of one clip make a feed in which the videos are alike, so visibility is what
    // sets them apart. Each needs an id of its own, since the cards are identified by it.
    const copies = Array.from({ length: 8 }, (_, index) => ({ ...clip, id: `copy_${index}`, caption: '' }));
    await page.route('**/api/posts/feed?*', (route) => route.fulfill({ json: { success: true, data: { posts: copies } } }));
    // The window is tall so that more than one video can be in view at a time and the page has to
    // choose.
    await page.setViewportSize({ width: 390, height: 1200 });
    await openHome(page, 'tobi');
    /** How much less visible the playing video is than the most visible one. */
    const lag = () =>
      page.evaluate(() => {
        const videos = [...document.querySelectorAll<HTMLVideoElement>('article[id^=post-card-] video')].map((video) => {
          const { top, bottom, height } = video.getBoundingClientRect();
          // The share of the video's height inside the window. A video 400 pixels high whose top
          // is at -100 has its bottom at 300 and counts as 300 / 400 = 0.75. One that is fully
          // outside gives zero or less.
          return { isPlaying: !video.paused, visible: (Math.min(bottom, innerHeight) - Math.max(top, 0)) / height };
        });
        const playing = videos.filter(({ isPlaying }) => isPlaying);
        const most = Math.max(...videos.map(({ visible }) => visible));
        // With exactly one video playing, this is the gap to the most visible one, and 0 is ideal.
        // Otherwise the result is at least 1, for example 1 for none and 3 for two, which is far
        // above the limit and fails the poll.
        return playing.length === 1 ? most - (playing[0]?.visible ?? 0) : playing.length + 1;
      });
    // 24 stops of 150 pixels scroll through 3600 pixels in total.
    for (let stop = 0; stop < 24; stop += 1) {
      await page.evaluate(() => scrollBy({ top: 150, behavior: 'instant' }));
      // The browser reports visibility in steps of 5 %.
      await expect.poll(lag, { message: `stop ${stop}` }).toBeLessThan(0.06);
    }
    expect(errors).toEqual([]);
  });

  test('"Not interested" is reported when Undo is no longer possible, and the post then stays away', async () => {
    const { page, errors } = await visit();
    await createAccount(page, 'unmoved');
    await openHome(page, 'unmoved');
    const reports: unknown[] = [];
    // Collects the post ids from the reports as the page sends them. The listener stays on for the
    // rest of the test, so a report that comes too early is caught as well.
    page.on('request', (request) => {
      if (request.postData()?.includes('feed_not_interested')) reports.push(request.postDataJSON().entityId);
    });
    const card = await cardOf(page, cards(page));
    const id = (await card.getAttribute('id'))?.replace('post-card-', '');
    await chooseMenuItem(page, card, 'Not interested');
    await clickButton(page, 'Undo');
    // Leaving the feed is what sends a pending report. After an undo there must be none to send,
    // which the empty list below confirms.
    await clickButton(page, 'Profile');
    await card.waitFor({ state: 'detached' });
    await clickButton(page, 'Home');
    await chooseMenuItem(page, card, 'Not interested');
    await button(page, 'Undo').waitFor();
    // Covers both cases so far: the choice that was undone, and the second one while Undo is still
    // on offer.
    expect(reports).toEqual([]);

    // A reload would cancel a request that is still being sent.
    const reported = page.waitForResponse((response) => response.request().postData()?.includes('feed_not_interested') ?? false);
    await clickButton(page, 'Profile');
    await reported;
    // Exactly one report for the post, although "Not interested" was chosen twice.
    expect(reports).toEqual([id]);
    await reloadHome(page);
    expect(await card.count()).toBe(0);
    expect(errors).toEqual([]);
  });

  // Each row is a different way for a reader to run into the deleted post. The outcome must be the
  // same, so the row supplies just the action.
  test.each<[string, (card: Locator) => Promise<void>]>([
    ['likes it', (card) => button(card, /^Like,/).click()],
    ['opens its comments', (card) => button(card, /^View \d+ comments/).click()],
    [
      'reports it',
      async (card) => {
        await chooseMenuItem(card.page(), card, 'Report');
        await clickButton(card.page(), 'Submit Report');
      },
    ],
  ])('a post that its author has deleted disappears when a reader %s', async (_, act) => {
    const { page, errors } = await visit();
    const author = await apiAs(page, 'halima');
    // Takes the author's first post that is not a reel and relies on there being one.
    const [{ id }] = (await author('GET', '/api/posts/mine')).posts.filter(({ isReel }: { isReel: boolean }) => !isReel);
    await openHome(page, 'tobi');
    const card = page.locator(`#post-card-${id}`);
    await card.waitFor();
    await author('DELETE', `/api/posts/${id}`);
    // Puts the post back even if the test fails, because the next row needs a post by this author
    // again.
    onTestFinished(() => author('PATCH', `/api/posts/${id}`, { restore: true }));
    await act(card);
    await page.getByText('This post is no longer available.').waitFor();
    await card.waitFor({ state: 'detached' });
    // Comments and reports open a dialog, which has to go along with the card.
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    expect(errors).toEqual([]);
  });

  test('a video keeps its position from the card to the viewer and back', async () => {
    const { page, errors } = await visit();
    await openHome(page, 'amara');
    const card = await cardOf(page, cards(page).filter({ hasText: 'The band is ready' }));
    // The player mounts only near the viewport.
    await card.scrollIntoViewIfNeeded();
    const clip = card.locator('video');
    await clip.evaluate(async (video: HTMLVideoElement) => {
      video.scrollIntoView({ block: 'center' });
      // Waits until playback is really under way before changing speed and position.
      await new Promise((resolve) => video.addEventListener('timeupdate', resolve, { once: true }));
      // Both the card and the viewer play very slowly, so that they stay within this second on a slow machine.
      const playbackRate = 0.0625;
      // Media events do not bubble, so a listener on the document has to use the capture phase. It
      // also reaches the viewer's video, which is loaded later. At a rate of 0.0625, one second of
      // the clip lasts 16 seconds.
      document.addEventListener('loadstart', ({ target }) => Object.assign(target ?? {}, { playbackRate }), true);
      Object.assign(video, { playbackRate, currentTime: 2 });
      await new Promise((resolve) => video.addEventListener('seeked', resolve, { once: true }));
      // Notes the whole second at which a video first starts, and `??=` keeps later starts from
      // overwriting it. A start at 2.4 is noted as "2".
      const noteStart = ({ target }: Event) => {
        if (target instanceof HTMLVideoElement) target.dataset.startedAt ??= String(Math.floor(target.currentTime));
      };
      document.addEventListener('playing', noteStart, true);
    });
    // Uses the keyboard, because a tap right after a scroll is ignored.
    await button(card, 'Open video').press('Enter');
    await expect.poll(() => page.getByRole('dialog').locator('video').getAttribute('data-started-at')).toBe('2');
    await expect.poll(() => clip.evaluate((video: HTMLVideoElement) => video.paused)).toBe(true);
    // Removes an earlier note from the card's video, since otherwise the next start would not be
    // recorded and the check below could pass on the old value.
    await clip.evaluate((video: HTMLVideoElement) => delete video.dataset.startedAt);
    await clickButton(page, 'Back');
    await expect.poll(() => clip.getAttribute('data-started-at')).toBe('2');
    expect(errors).toEqual([]);
  });

  test('a video that is saved from the viewer shows its progress there, and can be cancelled', async () => {
    const { page, errors } = await visit();
    await openHome(page, 'zainab');
    await button(cards(page).filter({ hasText: 'The band is ready' }), 'Open video').press('Enter');
    const viewer = page.getByRole('dialog', { name: 'Post by Amara' });
    await button(viewer, 'Share').click();
    await clickButton(page, 'Save video');
    // Inside the dialog, because the keyboard cannot leave it.
    await button(viewer, 'Cancel').press('Enter');
    await viewer.getByText('KELUMI EXPORT').waitFor({ state: 'detached' });
    expect(errors).toEqual([]);
  });

  test('actions in the image viewer update the card, and a new comment is visible in any sort order', async () => {
    const { page, errors } = await visit();
    await openHome(page, 'yaw');
    const card = await cardOf(page, cards(page).filter({ hasText: 'Eleven kilometres' }));
    await button(card, 'Open picture').press('Enter');
    const reply = page.getByPlaceholder('Post your reply...');
    for (const text of ['One', 'Two', 'Three']) {
      await reply.fill(text);
      await reply.press('Enter');
      // The field empties once the reply has been taken. Filling it earlier could mix one reply
      // with the next.
      await expect.poll(() => reply.inputValue()).toBe('');
    }
    // The three replies above and two comments from the demo data make five.
    await clickButton(page, 'Comments, 5');
    await clickButton(page, 'Oldest');
    // With the oldest first, a sixth comment belongs at the very end. It must be shown
    // nevertheless, so that the writer sees that it was posted.
    await page.getByPlaceholder('Add a comment for').fill('Behind the first four');
    await clickButton(page, 'Post Comment');
    await page.locator('[id^=comment-node-]').getByText('Behind the first four').waitFor();
    await clickButton(page, 'Close comments');
    await button(page, 'Comments, 6').waitFor();

    await clickButton(page, 'Share');
    await clickButton(page, 'Not interested');
    await clickButton(page, 'Undo');
    // The card was not touched while the viewer was open, yet it must have the new count, and Undo
    // must have brought it back.
    await button(card, 'View 6 comments').waitFor();
    expect(errors).toEqual([]);
  });

  test('a comment with a photo is posted even if a new release has removed the old chunks meanwhile', async () => {
    const { page } = await visit();
    await openHome(page, 'nneka');
    // The suggested reel's chunk is requested late, and a 404 for it would reload the page.
    await page
      .getByRole('article', { name: /^Reel by/ })
      .first()
      .waitFor({ state: 'attached' });
    await button(cards(page).first(), /^View \d+ comments/).click();
    // The wait begins before the click that opens the chooser, so the event cannot be missed.
    const chooser = page.waitForEvent('filechooser');
    await clickButton(page, 'Attach photo or video from gallery');
    await (await chooser).setFiles('public/icon-192.png');
    // From now on any script chunk requested anew is missing, so posting the photo has to manage
    // with code that the page already holds.
    await page.route(/\/assets\/.+\.js$/, (route) => route.fulfill({ status: 404 }));
    await clickButton(page, 'Post Comment');
    await page.getByText('Comment posted').waitFor();
  });

  test('an author edits, deletes and restores a post, and pins a comment; a search does not bring a deleted post back', async () => {
    const { page, errors } = await visit();
    await openHome(page, 'fatou');
    const card = await cardOf(page, cards(page).filter({ hasText: 'Twenty-one strings' }));
    await chooseMenuItem(page, card, 'Edit post');
    await page.getByLabel('Caption').fill('Twenty strings now');
    await clickButton(page, 'Save changes');
    await chooseMenuItem(page, card, 'Delete post');
    // The menu entry and the button that confirms it have the same name. The helper picks the
    // first by its role as a menu item, and this click confirms.
    await clickButton(page, 'Delete post');
    await clickButton(page, 'Undo');
    await page.getByText('Post restored').waitFor();
    // Shows that the edit and the restoration are stored on the server and not just in the page.
    await reloadHome(page);
    await card.getByText('Twenty strings now').waitFor();

    await button(card, /^View \d+ comments/).click();
    // Points at a fixed spot near the comment's top edge for the long press that follows.
    await page
      .locator('[id^=comment-node-]')
      .first()
      .hover({ position: { x: 150, y: 12 } });
    // The button stays pressed until the menu appears. Releasing it at once would be an ordinary
    // click.
    await page.mouse.down();
    await button(page, 'Pin Comment to Top').waitFor();
    await page.mouse.up();
    await clickButton(page, 'Pin Comment to Top');
    await page.getByText('PINNED TO TOP', { exact: true }).waitFor();
    await clickButton(page, 'Close comments');

    await chooseMenuItem(page, card, 'Delete post');
    await clickButton(page, 'Delete post');
    await page.getByText('Post deleted').waitFor();
    // A word that no post contains empties the list. Clearing the field then fills it again, and
    // that is the moment when a deleted post could return.
    await page.getByPlaceholder('Search').fill('xylophone');
    await page.getByText('No posts match that search yet.').waitFor({ state: 'attached' });
    await page.getByPlaceholder('Search').fill('');
    // As `count` does not wait, the feed has to be back before the deleted card can be called
    // absent.
    await cards(page).first().waitFor({ state: 'attached' });
    expect(await card.count()).toBe(0);
    expect(errors).toEqual([]);
  });
});
