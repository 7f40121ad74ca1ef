/*
 * Checks that a smaller version of a video, stored while the page still loads the original, is
 * left alone until the next page load. Routes cut the first response short and hold back the next
 * request, which opens a gap for storing the rendition. A listener notes the name and total size
 * of each file the player loads from. That set must hold only the original until the reload, and
 * the rendition after it.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { apiAs, openApp } from './testing/home.ts';

const clip = (name: string) => readFileSync(`public/demo/${name}.mp4`);

describeInBrowser('a 480p rendition', serveDemo, ({ visit }) => {
  test.each([
    ['Home', 'post_fresh', '#post-card-post_fresh video'],
    ['Reels', 'reel_fresh', 'video[data-reel-id=reel_fresh]'],
  ])('that is stored while the video loads on %s does not disturb it, and plays after a reload', async (tab, id, selector) => {
    const { page, errors } = await visit();
    const api = await apiAs(page, 'tobi');
    const upload = async (name: string, bytes: Buffer<ArrayBuffer>) => {
      const form = new FormData();
      form.set('postId', id);
      form.set('file', new File([bytes], name, { type: 'video/mp4' }));
      return (await api('POST', '/api/posts/upload', form)).mediaUrl;
    };
    const mediaUrls = [await upload('fresh.mp4', clip('dancer'))];
    await api('POST', '/api/posts', { id, mediaType: 'video', mediaUrls, caption: 'Fresh' });
    // The tabs list nothing else.
    for (const [path, list] of Object.entries({ '/api/posts/feed': 'posts', '/api/reels': 'reels' })) {
      await page.route(`**${path}?*`, async (route) => {
        // Asks the server again for each list, so that the one after the reload shows what is
        // stored by then.
        const items: { id: string }[] = (await api('GET', `${path}?limit=50`))[list];
        await route.fulfill({ json: { success: true, data: { [list]: items.filter((item) => item.id === id), nextCursor: null } } });
      });
    }
    // The page first gets half of the file, and the rest once the rendition is stored.
    const [halfLoaded, stored] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
    await page.route('**/0-fresh.mp4*', async (route) => {
      const headers = route.request().headers();
      // The player's first request is for the whole file and gets 30,000 bytes. Its request for
      // more ends up below and waits there. Once `stored` is resolved, later requests pass
      // straight through.
      if (headers.range === 'bytes=0-') return route.continue({ headers: { ...headers, range: 'bytes=0-29999' } });
      halfLoaded.resolve();
      await stored.promise;
      await route.continue();
    });

    const open = (name: string) => page.getByRole('navigation', { name: 'Main' }).getByRole('button', { name }).click();
    const playEnd = () =>
      page.waitForFunction((query) => {
        const video = document.querySelector<HTMLVideoElement>(query);
        // Seeking sets the time to exactly 3, which does not pass the check below. Only a video
        // that really plays on from there does.
        if (video?.duration && video.currentTime < 3) video.currentTime = 3;
        return video && video.currentTime > 3;
      }, selector);
    /** The name and the size of each file that the player has loaded from. */
    const loaded = new Set<string>();
    page.on('response', (response) => {
      // A header of 'bytes 0-29999/500000' gives the size '500000', the whole file even for a
      // part. Responses without the header are skipped.
      const [, size] = response.headers()['content-range']?.split('/') ?? [];
      if (size) loaded.add(`${response.url().replace(/.*\//, '')}: ${size}`);
    });
    // The app starts on Home, where the Home button would pause the video.
    const openFirst = async () => tab === 'Home' || (await open(tab));
    await openApp(page);
    await openFirst();
    await halfLoaded.promise;
    await upload('fresh-480.mp4', clip('parade'));
    stored.resolve();
    await playEnd();
    // Leaving the tab until its video is gone makes the return build a new player, which must
    // still load the original.
    await open(tab === 'Home' ? 'Reels' : 'Home');
    await page.locator(selector).waitFor({ state: 'detached' });
    await open(tab);
    await playEnd();
    const full = `0-fresh.mp4: ${clip('dancer').length}`;
    expect([...loaded]).toEqual([full]);

    await page.reload();
    await openFirst();
    await playEnd();
    // The rendition was made from another clip, so its size as well as its name tells which file
    // was played.
    await expect.poll(() => [...loaded]).toEqual([full, `0-fresh-480p.mp4: ${clip('parade').length}`]);
    expect(errors).toEqual([]);
  });
});
