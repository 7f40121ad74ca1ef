import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { PASSWORD } from '../scripts/demo/client.ts';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { apiAs, cards, clickButton, createAccount, openHome, seeToast } from './testing/home.ts';
import { describePost, pick, press, wizard } from './testing/wizard.ts';

const MIB = 1024 * 1024;

const CLIP = 'public/demo/dancer.mp4';
const demoPhoto = (name: string) => `public/demo/${name}`;
/** Chromium plays the first, which others cannot play. Of the second it has only the sound. */
const [AV1_CLIP, HEVC_CLIP] = ['src/services/device/testing/av1.mp4', 'src/services/device/testing/hevc.mov'];

/** Returns the file's path. Large files reach the browser much faster from disk than as buffers. */
function writeFixture(name: string, bytes: Buffer): string {
  const folder = mkdtempSync(join(tmpdir(), 'kelumi-fixture-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  writeFileSync(join(folder, name), bytes);
  return join(folder, name);
}

/** The four-second demo clip, made large enough to be transcoded by an MP4 box that players skip. */
function largeClip(): string {
  const padding = Buffer.alloc(24 * MIB);
  padding.writeUInt32BE(padding.length);
  padding.write('free', 4);
  return writeFixture('My Dance.mp4', Buffer.concat([readFileSync(CLIP), padding]));
}

/** A JPEG large enough to be shrunk, made by enlarging a demo picture. */
async function largePhoto(page: Page) {
  const dataUrl = await page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 2400, height: 1800 });
    canvas.getContext('2d')?.drawImage(await createImageBitmap(await (await fetch('/demo/market.jpg')).blob()), 0, 0, 2400, 1800);
    return canvas.toDataURL('image/jpeg', 1);
  });
  return writeFixture('IMG_0001.JPG', Buffer.from(dataUrl.split(',')[1] ?? '', 'base64'));
}

const waitForCameraFrame = (page: Page) =>
  page
    .getByLabel('Camera preview')
    .evaluate((video: HTMLVideoElement) => new Promise((resolve) => video.requestVideoFrameCallback(resolve)));

/** Returns once the recorder has written data. Until its encoder has caught up, stopping gives an empty file. */
async function startRecording(page: Page): Promise<void> {
  await page.evaluate(() => {
    const { start } = MediaRecorder.prototype;
    MediaRecorder.prototype.start = function (this: MediaRecorder, timeSlice) {
      this.addEventListener('start', () => document.body.setAttribute('data-recorded', ''));
      start.call(this, timeSlice);
    };
  });
  await press(page, 'TAP TO RECORD');
  await page.locator('body[data-recorded]').waitFor({ state: 'attached' });
}

/** The author's posts as another account sees them, once there is one. */
async function postsBy(page: Page, author: string) {
  const tobi = await apiAs(page, 'tobi');
  const read = async () => (await tobi('GET', `/api/posts/creator/${author}`)).posts;
  await expect.poll(read, { timeout: 60_000, interval: 250 }).not.toEqual([]);
  return read();
}

/** The picture's size, and whether the sound track is audible. */
const probeVideo = (page: Page, url: string) =>
  page.evaluate(async (source) => {
    const response = await fetch(source);
    const bytes = await response.clone().arrayBuffer();
    const video = Object.assign(document.createElement('video'), { src: URL.createObjectURL(await response.blob()) });
    await new Promise((resolve, reject) => Object.assign(video, { onloadeddata: resolve, onerror: reject }));
    const sound = await new OfflineAudioContext(1, 1, 8000).decodeAudioData(bytes);
    const isAudible = sound.getChannelData(0).some((sample) => Math.abs(sample) > 0.01);
    return { width: video.videoWidth, height: video.videoHeight, isAudible };
  }, url);

/**
 * The transcoder gives up on a device with few cores, and if too few frames are drawn or recorded. So each recording starts with plenty
 * of animation frames, and its recorded ones cannot be counted.
 */
const passForFastDevice = (page: Page) =>
  page.evaluate(() => {
    Object.defineProperties(navigator, { hardwareConcurrency: { value: 8 }, deviceMemory: { value: 8 } });
    const { arrayBuffer } = Blob.prototype;
    Blob.prototype.arrayBuffer = function (this: Blob) {
      return arrayBuffer.call(this.type === 'video/mp4' ? new Blob() : this);
    };
    let instantFrames = 0;
    const [{ start }, { requestAnimationFrame }] = [MediaRecorder.prototype, window];
    MediaRecorder.prototype.start = function (this: MediaRecorder, timeSlice) {
      start.call(this, timeSlice);
      instantFrames = 100;
    };
    window.requestAnimationFrame = (callback) => {
      if (instantFrames === 0) return requestAnimationFrame(callback);
      instantFrames -= 1;
      callback(performance.now());
      return 0;
    };
  });

/** Hides the page as soon as a recording starts. With `returns`, shows it again once the recorder has paused. */
const hideWhileRecording = (page: Page, returns: boolean) =>
  page.evaluate((shouldReturn) => {
    const setHidden = (value: boolean) => {
      Object.defineProperty(document, 'hidden', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    };
    const { start } = MediaRecorder.prototype;
    MediaRecorder.prototype.start = function (this: MediaRecorder, timeSlice) {
      start.call(this, timeSlice);
      if (shouldReturn) this.addEventListener('pause', () => setHidden(false), { once: true });
      queueMicrotask(() => setHidden(true));
    };
  }, returns);

describeInBrowser('publishing', serveDemo, ({ visit }) => {
  async function openAsNew(username: string) {
    const visited = await visit();
    await createAccount(visited.page, username);
    await openHome(visited.page, username);
    return visited;
  }

  test('a kept draft becomes a carousel that uploads in the background, with its large photo shrunk and its AV1 video converted', async () => {
    const { page, errors } = await openAsNew('bisi');
    await passForFastDevice(page);
    const upload = Promise.withResolvers<void>();
    await page.route('**/api/posts/upload', (route) => upload.promise.then(() => route.continue()));
    await pick(page, await largePhoto(page), demoPhoto('kora.jpg'), demoPhoto('jollof.jpg'), AV1_CLIP);
    await press(page, 'Remove item 2');
    await describePost(page, 'Market day');
    await press(page, 'Drafts');
    await seeToast(page, 'Draft kept until the app is closed or reloaded');
    await press(page, 'Next');
    for (let step = 0; step < 3; step += 1) await page.goBack();
    await clickButton(page, 'Create');
    await press(page, 'Continue to Edit (3)');
    await press(page, 'Next');
    await press(page, 'Only Me');
    await seeToast(page, 'Not available yet. No change was made.');
    await press(page, 'Post');

    await page.getByText('Uploading in the background').waitFor();
    await wizard(page).waitFor({ state: 'hidden' });
    const thumb = (await page.locator('main img[src^="blob:"]').getAttribute('src')) ?? '';
    upload.resolve();
    await cards(page).first().getByText('Market day').waitFor();
    const [post] = await postsBy(page, 'bisi');
    expect(post).toMatchObject({ caption: 'Market day', mediaType: 'carousel' });
    expect(post.mediaUrls.map((url: string) => url.split('/').at(-1))).toEqual(['0-img_0001.webp', '1-jollof.jpg', '2-av1-optimized.mp4']);
    const widthOf = (url: string) =>
      page.evaluate(async (source) => (await createImageBitmap(await (await fetch(source)).blob())).width, url);
    expect(await widthOf(post.mediaUrls[0])).toBe(1920);
    await expect.poll(() => widthOf(thumb).catch(() => 'revoked')).toBe('revoked');
    expect(errors).toEqual([]);
  });

  test('a large reel is transcoded with its sound and gets a poster, and a 480p copy once it is public', async () => {
    const { page, errors } = await openAsNew('dayo');
    await passForFastDevice(page);
    const [create, copy] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
    await page.route('**/api/posts', (route) => create.promise.then(() => route.continue()));
    await page.route('**/api/posts/upload', async (route) => {
      if (route.request().postDataBuffer()?.includes('-480.mp4')) await copy.promise;
      await route.continue();
    });
    await pick(page, largeClip());
    await press(page, 'REELS');
    await describePost(page, 'Footwork');
    await page.getByText('Science', { exact: true }).click();
    await press(page, 'Post');
    await page.getByText('Uploading vertical reel...').waitFor();
    create.resolve();

    const [post] = await postsBy(page, 'dayo');
    expect(post).toMatchObject({
      id: expect.stringMatching(/^reel_/),
      category: 'Science',
      posterUrl: expect.stringMatching(/-poster\.jpg$/),
    });
    const [url] = post.mediaUrls;
    expect(url).toMatch(/\/0-my-dance-optimized\.mp4$/);
    const sizeOf = async (source: string) => (await (await page.request.get(source)).body()).length;
    const size = await sizeOf(url);
    expect(post.renditions).toBeUndefined();
    copy.resolve();
    const readCopy = async () => (await postsBy(page, 'dayo'))[0].renditions?.[0];
    await expect.poll(readCopy, { timeout: 60_000 }).toBeTruthy();
    expect(await sizeOf(await readCopy())).toBeLessThan(size);
    expect(await probeVideo(page, url)).toEqual({ width: 324, height: 576, isAudible: true });
    await page.getByRole('main').getByText('Footwork').waitFor();
    expect(errors).toEqual([]);
  });

  test('the original is uploaded if the page is hidden during transcoding', async () => {
    const { page } = await openAsNew('chika');
    await passForFastDevice(page);
    const clip = largeClip();
    await hideWhileRecording(page, false);
    await pick(page, clip);
    await describePost(page, 'Back soon');
    await press(page, 'Post');
    const [post] = await postsBy(page, 'chika');
    expect((await (await page.request.get(post.mediaUrls[0])).body()).equals(readFileSync(clip))).toBe(true);
  });

  test('a refused upload is retried with its details, and a lost response makes one post, which gets the corrected caption', async () => {
    const { page, errors } = await openAsNew('efe');
    const refusal = { status: 413, json: { success: false, error: { message: 'Too large.' } } };
    await page.route('**/api/posts/upload', (route) => route.fulfill(refusal), { times: 1 });
    // The server stores the post, but neither the response nor the read-back reaches the page.
    await page.route('**/api/posts', (route) => route.fetch().then(() => route.abort()), { times: 1 });
    const readBack = /\/api\/posts\/post_[\da-f-]{36}$/;
    await page.route(readBack, (route) => route.abort());
    await pick(page, demoPhoto('indigo.jpg'), HEVC_CLIP);
    await seeToast(page, /^hevc\.mov cannot be played here/);
    await describePost(page, 'Hand-dyed');
    await wizard(page).getByRole('switch', { name: 'Product post' }).check();
    await wizard(page).getByLabel('Price (₦)').fill('₦ 12,500');

    await press(page, 'Post');
    await wizard(page).getByText('Too large.').waitFor();
    await press(page, 'Post');
    await wizard(page).getByText('Connection lost. Your progress is kept; try again to resume.').waitFor();
    expect(await page.getByText('Connection lost').count()).toBe(1);
    await page.unroute(readBack);
    await wizard(page).getByLabel('Price (₦)').fill('₦ 15,000');
    await wizard(page).getByRole('textbox', { name: 'Post Description' }).fill('Hand-dyed indigo');
    await press(page, 'Post');
    await seeToast(page, 'Your post was already published, so its price was not changed.');
    await cards(page).first().getByText('Hand-dyed indigo').waitFor();
    await cards(page).first().getByText('₦12,500', { exact: true }).waitFor();
    expect(await postsBy(page, 'efe')).toMatchObject([{ caption: 'Hand-dyed indigo', ecommercePrice: '12500' }]);
    expect(errors).toEqual([]);
  });

  test('a post that a guest could not publish waits in the wizard for the sign-in', async () => {
    const { page, errors } = await visit();
    await createAccount(page, 'jumoke');
    await openHome(page);
    await pick(page, demoPhoto('kora.jpg'));
    await describePost(page, 'My first post');
    await press(page, 'Post');
    await seeToast(page, 'Sign in to publish.');
    for (let step = 0; step < 2; step += 1) await page.goBack();
    await press(page, 'Close');
    await wizard(page).waitFor({ state: 'detached' });

    await clickButton(page, 'Profile');
    await clickButton(page, 'Log in');
    await page.getByLabel('Username, Email, or Phone').fill('jumoke');
    await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
    await clickButton(page, 'Sign In to Kelumi');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await clickButton(page, 'Home');
    await clickButton(page, 'Create');
    await press(page, 'Continue to Edit (1)');
    await press(page, 'Next');
    await press(page, 'Post');
    expect(await postsBy(page, 'jumoke')).toMatchObject([{ caption: 'My first post' }]);
    expect(errors).toEqual([]);
  });

  test('neither the failure nor the success of a background upload interrupts a user who is typing', async () => {
    const { page, errors } = await openAsNew('ife');
    const [refusal, create] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
    await page.route(
      '**/api/posts/upload',
      async (route) => {
        await refusal.promise;
        await route.fulfill({ status: 413, json: { success: false, error: { message: 'Too large.' } } });
      },
      { times: 1 },
    );
    await page.route('**/api/posts', (route) => create.promise.then(() => route.continue()));
    await pick(page, CLIP);
    await press(page, 'REELS');
    await describePost(page, 'Two steps');
    await press(page, 'Post');
    await clickButton(page, 'Home');
    const search = page.getByRole('textbox', { name: 'Search' });
    await search.fill('kor');
    refusal.resolve();
    await page.getByText('Upload failed').waitFor();
    await search.and(page.locator(':focus')).waitFor();
    await clickButton(page, 'Open');
    await wizard(page).getByText('Too large.').waitFor();

    await press(page, 'Post');
    await clickButton(page, 'Profile');
    await clickButton(page, 'Edit profile');
    await clickButton(page, /^Bio /);
    const bio = page.getByRole('textbox', { name: 'Bio' });
    await bio.fill('Dancer');
    create.resolve();
    await page.getByText('VIDEO UPLOADED SUCCESSFULLY').waitFor();
    expect(await bio.inputValue()).toBe('Dancer');
    await page.goBack();
    await page.getByRole('heading', { name: 'Edit profile' }).waitFor();
    await page.goBack();
    await clickButton(page, 'Reels');
    await page.locator('.reel-item-container').first().getByText('Two steps').waitFor();
    expect(errors).toEqual([]);
  });

  test('a snapshot and a recording from the camera make one status with both write-ups', async () => {
    const { page, errors } = await openAsNew('gozie');
    await clickButton(page, 'Create');
    await press(page, 'Camera');
    await press(page, 'Video');
    await startRecording(page);
    await press(page, 'TAP TO STOP');
    await press(page, 'SNAP');
    await waitForCameraFrame(page);
    await press(page, 'TAP TO SNAP');
    await press(page, 'STATUS');
    await press(page, 'Continue to Edit (2)');
    await press(page, 'Next');
    await wizard(page).getByLabel('Write-up for Status Content #1').fill('Before');
    await press(page, 'Next Status Item');
    await wizard(page).getByLabel('Write-up for Status Content #2').fill('After');
    await press(page, 'Share to Status');

    const mediaUrls = [expect.stringMatching(/\.jpg$/), expect.stringMatching(/\/1-kelumi-camera-\d+\.mp4$/)];
    expect(await postsBy(page, 'gozie')).toMatchObject([{ caption: 'Before\n\nAfter', mediaUrls }]);
    expect(errors).toEqual([]);
  });

  test('a saved video has its sound and its creator’s name, also after the page was hidden', async () => {
    const { page, errors } = await openAsNew('hauwa');
    await pick(page, CLIP);
    const selected = wizard(page).getByRole('heading', { name: 'Selected Content (1/10)' });
    await selected.and(page.locator(':focus')).waitFor();
    await press(page, 'REELS');
    await describePost(page, 'Save this');
    await press(page, 'Post');
    const reel = page.locator('.reel-item-container').filter({ hasText: 'Save this' });
    await reel.getByRole('button', { name: /^Share/ }).click();
    await hideWhileRecording(page, true);
    const [download] = await Promise.all([page.waitForEvent('download', { timeout: 60_000 }), clickButton(page, 'Save video')]);

    expect(download.suggestedFilename()).toBe('Kelumi_@hauwa.mp4');
    expect(await page.evaluate(() => document.hidden), 'the recorder never paused').toBe(false);
    const saved = readFileSync(await download.path());
    expect(saved.equals(readFileSync(CLIP)), 'the source was saved without a watermark').toBe(false);
    expect(await probeVideo(page, `data:video/mp4;base64,${saved.toString('base64')}`)).toEqual({
      width: 324,
      height: 576,
      isAudible: true,
    });
    expect(errors).toEqual([]);
  });
});
