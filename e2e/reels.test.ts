/*
 * Drives the Reels tab in a real browser against a demo server and checks what its video elements
 * do. Tests first publish reels over the API. `openReels` then signs in, cuts the server's list
 * down to the given ids and opens the tab. From there, swipes and key presses change the page
 * while polled expectations read the state and sound of its videos. `openReels` drops every route
 * set before it, so a test that needs its own route sets it afterwards. `restrictAutoplay` must
 * run before `openReels`, and `suspendTimers` before the action that starts the timer.
 */
import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { watchDevices } from './testing/devices.ts';
import { apiAs, clickButton, createAccount, openApp, openHome, seeToast } from './testing/home.ts';
import { nextFrame } from './testing/touch.ts';

/**
 * Role queries skip whatever is `aria-hidden`, so among several reels in the feed this finds the
 * one on screen. A second match would make a click on it fail.
 */
const activeReel = (page: Page) => page.getByRole('article', { name: /^Reel by/ });
/** A spot on the reel that no control or card covers. */
const SPOT = { position: { x: 40, y: 200 } };

/** Each video on the page, as "playing <reel id>" or "paused <reel id>". */
const videos = (page: Page) =>
  page.locator('video').evaluateAll((all: HTMLVideoElement[]) => all.map((v) => `${v.paused ? 'paused' : 'playing'} ${v.dataset.reelId}`));
/**
 * Compares the whole list in page order, so a second video that is present fails it even when
 * paused. Called without states, it expects no video element at all.
 */
const expectVideos = (page: Page, ...states: string[]) => expect.poll(() => videos(page)).toEqual(states);

/** What is heard of each video of the active reel. */
const sounds = (page: Page) =>
  page
    .locator('.reel-item-container[aria-hidden=false] video')
    .evaluateAll((all: HTMLVideoElement[]) => all.map((video) => (video.paused ? 'paused' : video.muted ? 'muted' : 'audible')));
/**
 * A reel with a reaction has two videos and so two entries, such as 'muted', 'audible'. Paused
 * wins over muted: a muted video that stands still counts as 'paused'.
 */
const expectSounds = (page: Page, ...states: string[]) => expect.poll(() => sounds(page)).toEqual(states);

/** Seeks the active reel to its last moments, once its length is known. They pass slowly, so that a busy page does not miss them. */
const skipToEnd = (page: Page) =>
  page.waitForFunction(() => {
    const video = document.querySelector<HTMLVideoElement>('.reel-item-container[aria-hidden=false] video');
    // The duration is NaN until the metadata has loaded. That is falsy like a missing video, so
    // `waitForFunction` tries again.
    if (!video?.duration) return false;
    // For a video of 4 s the seek lands at 3.68 s. The last 0.32 s take 1.28 s at a quarter of the
    // speed.
    video.playbackRate = 0.25;
    video.currentTime = 0.92 * video.duration;
    return true;
  });

const swipeTo = (page: Page, index: number) =>
  page.locator(`.reel-item-container[data-index="${index}"]`).evaluate((item) => item.scrollIntoView({ behavior: 'instant' }));

/** By keyboard, because a click that has to wait for its target scrolls to it, which can snap the feed to another reel. */
const pressButton = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).press('Enter');

/**
 * Both lengths must equal what the app passes to `setTimeout`, because `suspendTimers` picks its
 * timers by exact length. If the app's value changes, the timer runs out as usual and the test
 * depends on speed again.
 */
const UNDO_MS = 8000;
const HIDE_CONTROLS_MS = 4000;

/** Stops the page's timers of this length from running out on a slow machine. */
const suspendTimers = (page: Page, lengthMs: number) =>
  page.evaluate((length) => {
    // Timers that already run keep their length, so this has to be called before the step that
    // starts one. It lasts until the next page load, which brings back the browser's own
    // `setTimeout`.
    const schedule = window.setTimeout;
    Object.assign(window, { setTimeout: (run: () => void, ms?: number) => schedule(run, ms === length ? 600_000 : ms) });
  }, lengthMs);

/** Lets videos start like an iPhone: with sound only after a tap, and in Low Power Mode not even muted. What a tap has started may play on. */
async function restrictAutoplay(page: Page) {
  // An init script runs on the following page loads, not in the page that is already open. It
  // replaces `play` before the app's own scripts can call it.
  await page.addInitScript(() => {
    const started = new WeakSet<HTMLMediaElement>();
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      // Read on each call, so a test can change the rule without a reload. While nothing is stored
      // the value is null, and every start is refused as with 'none'.
      const allowed = sessionStorage.getItem('autoplay');
      // Every element that is asked to play during 'tap' is remembered, and may start later under
      // any rule. Playing under 'muted' leaves no such mark, so unmuting later needs a 'tap'.
      if (allowed === 'tap') started.add(this);
      const mayPlay = started.has(this) || (allowed === 'muted' && this.muted);
      return mayPlay ? play.call(this) : Promise.reject(new DOMException('Tap first.', 'NotAllowedError'));
    };
  });
  // Session storage belongs to an origin, so the returned function is called only once the app is
  // open.
  return (allowed: 'tap' | 'muted' | 'none') => page.evaluate((value) => sessionStorage.setItem('autoplay', value), allowed);
}

async function choose(page: Page, item: string): Promise<void> {
  // A dialog from the previous step may still be closing, and would be in the way of the options
  // button.
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await pressButton(page, 'Reel options');
  await page.getByRole('menuitem', { name: item }).click();
}

/** Publishes a reel as `author` from files in `public/`. */
async function publishReel(page: Page, author: string, id: string, fields: object, files = ['demo/radio.mp4']): Promise<void> {
  const api = await apiAs(page, author);
  const mediaUrls: string[] = [];
  // One upload at a time, so that `mediaUrls` keeps the order of the slides. `index` carries the
  // same position to the server.
  for (const [index, path] of files.entries()) {
    const mimeType = path.endsWith('.mp4') ? 'video/mp4' : 'image/jpeg';
    const form = new FormData();
    form.set('postId', id);
    form.set('index', String(index));
    form.set('file', new File([readFileSync(`public/${path}`)], path.slice(path.lastIndexOf('/') + 1), { type: mimeType }));
    mediaUrls.push((await api('POST', '/api/posts/upload', form)).mediaUrl);
  }
  // `fields` comes last and so can override the defaults, as the picture reel does with
  // `mediaType: 'image'`.
  await api('POST', '/api/posts', { id, postType: 'reel', mediaType: 'video', mediaUrls, ...fields });
}

/** The tab's own list, which replaces what is shown until then. */
const reelsListed = (page: Page) => page.waitForResponse(/\/api\/reels\?.*limit=20/);

/** Signs in and opens the Reels tab, which lists only the given reels of the server's page, in this order. Requests for `missing` fail. */
async function openReels(page: Page, username: string, ids: string[], missing?: RegExp): Promise<void> {
  // A second call in the same test would otherwise stack its routes on those of the first.
  await page.unrouteAll();
  if (missing) await page.route(missing, (route) => route.fulfill({ status: 404 }));
  await page.route(/\/api\/reels\?/, async (route) => {
    // The page's own query is replaced, so every request for the list gets the same reels. A given
    // id has to be among the first 50 that the server returns.
    const response = await route.fetch({ url: new URL('/api/reels?limit=50', page.url()).href });
    const body = await response.json();
    // Goes through `ids` rather than the server's list, which yields the requested order. An id
    // that the server does not return is left out without an error.
    const reels = ids.flatMap((id) => body.data.reels.filter((reel: { id: string }) => reel.id === id));
    await route.fulfill({ response, json: { ...body, data: { reels, nextCursor: null } } });
  });
  // Marks the mascot of the first like as already shown. It has to be stored before `openApp`
  // loads the app.
  await page.evaluate(() => localStorage.setItem('kelumi_first_like_mascot_shown', 'true'));
  await openApp(page, '/', username);
  // Starts to wait before the click, since a fast response could otherwise arrive unnoticed.
  const listed = reelsListed(page);
  await page.getByRole('navigation', { name: 'Main' }).getByRole('button', { name: 'Reels' }).click();
  await listed;
  await page.getByRole('heading', { name: 'Reels', exact: true }).waitFor();
}

describeInBrowser('reels', serveDemo, ({ visit }) => {
  test('plays one video at a time, pauses on a tap and filters by category', async () => {
    const { page, errors } = await visit();
    await publishReel(page, 'tobi', 'reel_drum', { caption: 'Drum' });
    await publishReel(page, 'tobi', 'reel_slides', { caption: 'Slides' }, ['demo/kora.jpg', 'demo/dancer.mp4']);
    await publishReel(page, 'yaw', 'reel_waves', { caption: 'Waves', categories: ['Science'] });
    await openReels(page, 'sipho', ['reel_drum', 'reel_slides', 'reel_waves']);
    await expectVideos(page, 'playing reel_drum');

    await swipeTo(page, 1);
    await page.getByRole('img', { name: 'Slide 1' }).waitFor();
    // The first slide is a picture, so no video may be left on the page, not even the paused one
    // of the reel above.
    await expectVideos(page);
    await pressButton(page, 'Go to slide 2');
    await expectVideos(page, 'playing reel_slides');

    // The wheel acts where the mouse is, so the pointer has to be over the reel first. Scrolling
    // up by 100 leads back to the drum reel.
    await page.mouse.move(SPOT.position.x, SPOT.position.y);
    await page.mouse.wheel(0, -100);
    await expectVideos(page, 'playing reel_drum');
    // The feed takes over the focus from the reel that was left, so the arrow keys keep scrolling.
    expect(await page.locator(':focus > .reel-item-container').count()).toBe(3);
    await activeReel(page).click(SPOT);
    await expectVideos(page, 'paused reel_drum');

    // The chips stay in an empty category, which has no reel to pause.
    await clickButton(page, 'NCB');
    await page.getByText('No Reels available right now.').waitFor();
    await clickButton(page, 'Science');
    await clickButton(page, 'lets learn');
    await expectVideos(page, 'playing reel_waves');
    expect(await page.locator('.reel-item-container').count()).toBe(1);
    expect(errors).toEqual([]);
  });

  test('the reel on screen and those before it stay when the ranked list arrives', async () => {
    const { page } = await visit();
    const { reels: all } = await (await apiAs(page, 'sipho'))('GET', '/api/reels?limit=50');
    // Keeps reels that open with a video. One that opens with a picture would have no video for
    // the expectations below to find.
    const reels = all.filter(({ mediaUrls }: { mediaUrls: string[] }) => mediaUrls[0]?.endsWith('.mp4'));
    // Holds back the ranked list, recognised by `limit=20`, until the viewer has swiped. Other
    // requests for reels are answered at once, so the tab has something to show meanwhile.
    const arrival = Promise.withResolvers<void>();
    await page.route(/\/api\/reels\?/, async (route) => {
      const isRanked = route.request().url().includes('limit=20');
      if (isRanked) await arrival.promise;
      await route.fulfill({ json: { success: true, data: { reels: isRanked ? reels.toReversed() : reels, nextCursor: null } } });
    });
    // `openReels` cannot be used here, because it waits for the very list that is being held back.
    await openHome(page, 'sipho');
    await clickButton(page, 'Reels');
    const items = page.locator('.reel-item-container');
    await items.first().waitFor();
    const listedIds = () => items.evaluateAll((all: HTMLElement[]) => all.map(({ dataset }) => dataset.id));
    const [first, second] = await listedIds();
    await expectVideos(page, `playing ${first}`);
    await swipeTo(page, 1);
    await expectVideos(page, `playing ${second}`);

    const listed = reelsListed(page);
    arrival.resolve();
    await listed;
    const others = reels.map(({ id }: { id: string }) => id).filter((id: string) => id !== first && id !== second);
    // With a, b, c, d listed and b on screen, the ranked list is d, c, b, a. The result must be a,
    // b, d, c: the first two stay and only the rest takes the new order.
    await expect.poll(listedIds).toEqual([first, second, ...others.toReversed()]);
    await nextFrame(page);
    await expectVideos(page, `playing ${second}`);
    // Order and playback could be right while the feed has jumped. A top edge at 0 shows that the
    // second reel still fills the screen.
    await expect.poll(async () => (await items.nth(1).boundingBox())?.y).toBeCloseTo(0);
  });

  test('a reel whose media cannot be loaded says so, and plays once it can', async () => {
    const { page } = await visit();
    await publishReel(page, 'tobi', 'reel_broken', { caption: 'Broken' });
    await publishReel(page, 'tobi', 'reel_photo', { caption: 'Photo', mediaType: 'image' }, ['demo/kora.jpg']);
    const media = /\/api\/posts\/media\//;
    await openReels(page, 'sipho', ['reel_broken', 'reel_photo'], media);
    await activeReel(page).getByText('This video could not be loaded.').waitFor();
    await swipeTo(page, 1);
    await activeReel(page).getByText('This picture could not be loaded.').waitFor();
    await swipeTo(page, 0);
    await activeReel(page).getByText('This video could not be loaded.').waitFor();
    // Nothing is reloaded or tapped after this, so the reel has to try its media again by itself.
    await page.unroute(media);
    await expectVideos(page, 'playing reel_broken');
    await activeReel(page).getByText('This video could not be loaded.').waitFor({ state: 'detached' });
  });

  test('sound that a tap has allowed stays on after a swipe, and the buttons show what plays', async () => {
    const { page, errors } = await visit();
    await publishReel(page, 'tobi', 'reel_first', { caption: 'First' });
    await publishReel(page, 'tobi', 'reel_second', { caption: 'Second' });
    const allow = await restrictAutoplay(page);
    await openReels(page, 'sipho', ['reel_first', 'reel_second']);
    await allow('muted');
    // No start was allowed while the feed opened, which is why the reel waits behind a play
    // button.
    await pressButton(page, 'Play Reel');
    await expectSounds(page, 'muted');
    await allow('tap');
    await pressButton(page, 'Unmute Sound');
    await expectSounds(page, 'audible');

    // From here only elements that were asked to play during the tap may start. The second reel
    // can be audible only if its video is one of them.
    await allow('none');
    await swipeTo(page, 1);
    await expectVideos(page, 'playing reel_second');
    await expectSounds(page, 'audible');
    await page.getByRole('button', { name: 'Mute Sound', exact: true }).waitFor({ state: 'attached' });
    expect(errors).toEqual([]);
  });

  test('the first reel that is watched to the end suggests supporting its creator, and no other does', async () => {
    const { page } = await visit();
    const ids = ['reel_one', 'reel_two'];
    for (const id of ids) await publishReel(page, 'halima', id, { caption: id });
    // The suggestion is expected once, so the viewer is a new account that has not watched a reel
    // to its end.
    await createAccount(page, 'reel_newcomer');
    await openReels(page, 'reel_newcomer', ids);
    const card = page.getByRole('region', { name: 'Creator support suggestion' });
    for (const [index, id] of ids.entries()) {
      await swipeTo(page, index);
      await expectVideos(page, `playing ${id}`);
      // Listens for the request that reports the completed reel before skipping, as it may follow
      // quickly. Requests without a body count as no match.
      await Promise.all([page.waitForRequest((request) => request.postData()?.includes('reel_complete') ?? false), skipToEnd(page)]);
      // The poll below would accept a missing card at once. Waiting for a frame gives a wrong
      // second card time to appear.
      await nextFrame(page);
      await expect.poll(() => card.isVisible()).toBe(id === 'reel_one');
    }
  });

  test('a like and a bookmark survive a reload, and roll back when the server refuses', async () => {
    const { page } = await visit();
    await publishReel(page, 'fatou', 'reel_kora', { caption: 'Kora' });
    await openReels(page, 'chidi', ['reel_kora']);
    // The button's name tells the state and its text the count. Looking for 'Unlike Reel' with '1'
    // therefore checks both.
    const expectCount = (name: string, count: string) =>
      expect.poll(() => page.getByRole('button', { name, exact: true }).innerText()).toBe(count);
    const api = await apiAs(page, 'chidi');

    await clickButton(page, 'Like Reel');
    await clickButton(page, 'Save Reel');
    // Waits for the server to have both changes, because the next step loads the app again and
    // shows what is stored.
    await expect.poll(() => api('GET', '/api/posts/reel_kora/engagement')).toMatchObject({ likes: 1, isBookmarkedByMe: true });
    await expectCount('Unlike Reel', '1');

    await openReels(page, 'chidi', ['reel_kora']);
    await expectCount('Unlike Reel', '1');
    await expectCount('Saved to Bookmarks', '1');

    // Keeps the answer open, so that the expectations of '0' see what the page shows before the
    // server has replied. Only then does the refusal arrive and both buttons have to return to
    // '1'.
    const refusal = Promise.withResolvers<void>();
    await page.route('**/api/posts/reel_kora/engagement', async (route) => {
      await refusal.promise;
      await route.fulfill({ status: 503, json: { success: false, error: { code: 'BUSY', message: 'Kelumi is busy.' } } });
    });
    await clickButton(page, 'Unlike Reel');
    await clickButton(page, 'Saved to Bookmarks');
    await expectCount('Like Reel', '0');
    await expectCount('Save Reel', '0');
    refusal.resolve();
    await seeToast(page, 'Kelumi is busy.');
    await expectCount('Unlike Reel', '1');
    await expectCount('Saved to Bookmarks', '1');
  });

  test('the owner edits, deletes and restores a reel', async () => {
    const { page } = await visit();
    await createAccount(page, 'reel_owner');
    await publishReel(page, 'reel_owner', 'reel_mine', { caption: 'First take' });
    await publishReel(page, 'nneka', 'reel_other', { caption: 'Bus' });
    await openReels(page, 'reel_owner', ['reel_mine', 'reel_other']);
    const api = await apiAs(page, 'reel_owner');
    // Gives undefined when the server no longer lists the reel, which is how the deletion is
    // checked below.
    const published = async () => (await api('GET', '/api/reels?limit=50')).reels.find(({ id }: { id: string }) => id === 'reel_mine');

    await choose(page, 'Edit Reel caption');
    // The spaces around the text are deliberate: the caption read back from the server at the end
    // must be 'Second take' without them.
    await page.getByRole('textbox', { name: 'Caption' }).fill(' Second take ');
    await clickButton(page, 'Save changes');
    await activeReel(page).getByText('Second take').waitFor();

    await choose(page, 'Delete Reel');
    // Comes after the menu and before the confirming button, so that the time to undo starts with
    // the suspended timer.
    await suspendTimers(page, UNDO_MS);
    await clickButton(page, 'Delete Reel');
    await expectVideos(page, 'playing reel_other');
    // The server has dropped the reel while 'Undo' is still offered, so undoing has to bring it
    // back there too.
    expect(await published()).toBeUndefined();

    await clickButton(page, 'Undo');
    await expectVideos(page, 'playing reel_mine');
    expect(await published()).toMatchObject({ caption: 'Second take' });
  });

  test('a hostile series record harms nothing, and a viewer follows it, reports and hides a reel, and returns from a profile', async () => {
    const { page, errors } = await visit();
    const series = { seriesId: 'looms', seriesTitle: 'Looms', totalEpisodes: 2, isSeriesContent: true };
    const hostile = { nextReelTitle: { boom: true }, nextReelId: [{}], nextReelPosterUrl: 7 };
    await publishReel(page, 'halima', 'reel_loom1', { caption: 'Warp', seriesInfo: { ...series, episodeNumber: 1, ...hostile } });
    await publishReel(page, 'halima', 'reel_loom2', { caption: 'Weft', seriesInfo: { ...series, episodeNumber: 2 } });
    // Neither `valueOf` nor `toString` is a function here, so turning this episode number into a
    // number or a string throws a TypeError.
    await publishReel(page, 'zainab', 'reel_between', { seriesInfo: { ...series, episodeNumber: { valueOf: 1, toString: 1 } } });
    await openReels(page, 'kwame', ['reel_loom1', 'reel_between', 'reel_loom2']);

    await page.getByRole('img', { name: 'Weft' }).waitFor();
    // The second episode is third in the feed. Reaching it from the first means that the button
    // follows the series and not the order of the list.
    await pressButton(page, 'Watch Next');
    await expectVideos(page, 'playing reel_loom2');

    await choose(page, 'Report Reel');
    await page.getByText('Hate speech').click();
    await clickButton(page, 'Submit Report');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    const api = await apiAs(page, 'kwame');
    // A second report, even for another reason, is answered with `alreadyReported`. This proves
    // that the one sent through the dialog was stored.
    expect(await api('POST', '/api/social/reports', { contentId: 'reel_loom2', reason: 'spam' })).toMatchObject({ alreadyReported: true });

    await choose(page, 'Not interested');
    await expectVideos(page, 'playing reel_between');

    const visitAuthor = async () => {
      await pressButton(page, /^Zainab Bello/);
      await page.getByRole('tab', { name: 'Posts' }).waitFor();
      await Promise.all([reelsListed(page), clickButton(page, 'Back')]);
      await nextFrame(page);
      await expectVideos(page, 'playing reel_between');
    };
    await visitAuthor();
    // The server lists another one first.
    await Promise.all([reelsListed(page), page.goto(new URL('/?post=reel_between', page.url()).href)]);
    await expectVideos(page, 'playing reel_between');
    await visitAuthor();
    expect(errors).toEqual([]);
  });

  test('the landscape player seeks while turned and hands its position to a reaction', async () => {
    const { page, errors } = await visit();
    await publishReel(page, 'kwame', 'reel_bus', { caption: 'Bus' }, ['demo/danfo.mp4']);
    await openReels(page, 'yaw', ['reel_bus']);
    await expectVideos(page, 'playing reel_bus');
    await pressButton(page, 'Pause Reel');
    await expectVideos(page, 'paused reel_bus');
    await page.getByRole('button', { name: 'Full screen' }).waitFor();
    // Rewinds, so that the position below can only come from the seek.
    await page.getByRole('slider').press('ArrowLeft');
    // The controls would hide after 4 s and take the buttons and the slider with them. Suspended
    // before full screen, their timer cannot run out during the steps below.
    await suspendTimers(page, HIDE_CONTROLS_MS);
    await pressButton(page, 'Full screen');

    await pressButton(page, 'Pause');
    const player = page.getByRole('dialog');
    await player.getByText(/ \/ 00:04$/).waitFor();
    const track = player.getByRole('slider');
    // `toJSON` turns the rectangle into a plain object, whose values survive the way from the page
    // to the test.
    const { width, height } = await track.evaluate((element) => element.getBoundingClientRect().toJSON());
    // The player is turned on the upright page, so its track runs from top to bottom. At 85% of
    // the height, a video of 4 s is at 3.4 s, shown as 00:03.
    await track.click({ position: { x: width / 2, y: height * 0.85 } });
    await player.getByText('00:03 / 00:04').waitFor();
    // Once the phone itself is turned, the player must not be.
    await page.setViewportSize({ width: 844, height: 390 });
    await page.getByRole('button', { name: 'Rotate screen orientation', pressed: false }).waitFor();
    await page.setViewportSize({ width: 390, height: 844 });
    await clickButton(page, 'React');
    await page.getByText('Reacting to @kwame at 0:03').waitFor();
    expect(errors).toEqual([]);
  });

  test('a reaction posted during its take is heard over the reel, and the camera is released', async () => {
    const { page, errors } = await visit();
    await publishReel(page, 'amara', 'reel_song', { caption: 'Song' });
    await openReels(page, 'zainab', ['reel_song']);
    const devices = await watchDevices(page);
    await clickButton(page, 'Reaction Recorder');
    // A stream alone is not enough: the width stays 0 until the camera has delivered a picture.
    const hasPreview = (all: HTMLVideoElement[]) => all.some((video) => video.srcObject && video.videoWidth > 0);
    await expect.poll(() => page.locator('video').evaluateAll(hasPreview)).toBe(true);
    await clickButton(page, 'Start 3s Reaction Recording');
    // Matches any second but the first display, so 0:01 passes and 0:00 does not. The recording is
    // then under way, and posting has to end it.
    await page.getByText(/^0:(?!00)\d\d \/ 3:00$/).waitFor();
    await devices.waitForData();
    await clickButton(page, 'Post React');

    // A `blob:` address is one that the page made itself, which tells the recording from the
    // reel's video.
    const recording = page.locator('.reel-item-container video[src^="blob:"]');
    await expect.poll(() => recording.evaluate((video: HTMLVideoElement) => !video.paused && video.videoWidth > 0)).toBe(true);
    await devices.waitForRelease();
    // The reel's own video comes first and is muted, and the recording after it carries the sound.
    // The mute button below must silence what is left.
    await expectSounds(page, 'muted', 'audible');
    await pressButton(page, 'Mute Sound');
    await expectSounds(page, 'muted', 'muted');

    await pressButton(page, /^Reacted to @amara/);
    await expect.poll(() => videos(page)).toContain('playing reel_song');
    await expect.poll(() => recording.count()).toBe(0);
    expect(errors).toEqual([]);
  });
});
