/*
 * Checks the Home feed in a browser against the demo server: which cards are rendered, where the
 * reader is left, how the ranked page is merged in, and how failed loads and search behave.
 * Several tests take real posts through an API client, then intercept the feed request to answer
 * with copies, hold the answer back or make it fail. Routes and init scripts stay registered over
 * a reload, so they are set up before the load that they should affect.
 */
import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { apiAs, cards, clickButton, openHome, waitForCards } from './testing/home.ts';

const cardIds = (page: Page) => cards(page).evaluateAll((all) => all.map(({ id }) => id));
declare global {
  interface Window {
    layoutShift: number;
  }
}

/** Runs in the page. Browsers call a sum below 0.1 good. */
function watchLayoutShifts(): void {
  window.layoutShift = 0;
  // The buffered option also delivers shifts from before the observer existed. The plain sum
  // includes shifts that follow input, so it is at least as strict as the browsers' own score.
  new PerformanceObserver((list) => {
    for (const shift of list.getEntries()) window.layoutShift += (shift as PerformanceEntry & { value: number }).value;
  }).observe({ type: 'layout-shift', buffered: true });
}

const respondWith = (route: Route, posts: unknown[]) => route.fulfill({ json: { success: true, data: { posts } } });

describeInBrowser('Home', serveDemo, ({ visit }) => {
  test('a long feed renders only the cards near the reader, and those that they have used', async () => {
    const { page, errors } = await visit();
    const { posts } = await (await apiAs(page, 'tobi'))('GET', '/api/posts/feed?limit=50');
    const post = posts.find(({ caption }: { caption: string }) => caption.startsWith('Plate number 31'));
    // The same post 120 times gives cards of equal content; the ids copy_0 to copy_119 tell them
    // apart.
    const copies = Array.from({ length: 120 }, (_, index) => ({ ...post, id: `copy_${index}` }));
    await page.route('**/api/posts/feed?*', (route) => respondWith(route, copies));
    await openHome(page, 'tobi');
    const [used, untouched] = [cards(page).nth(0), cards(page).nth(1)];
    await used.getByRole('button', { name: 'Read more' }).click();
    const height = () => untouched.evaluate((card) => card.getBoundingClientRect().height);
    // Until its picture is decoded, the card may not have its final height, which the placeholder
    // is compared with below.
    await untouched.getByRole('img', { name: /^Content from/ }).evaluate((picture: HTMLImageElement) => picture.decode());
    const renderedHeight = await height();

    await page.evaluate(() => scrollTo(0, document.documentElement.scrollHeight));
    await page.locator('article#post-card-copy_119').waitFor();
    // A placeholder keeps the id of its card, so it is told apart by its attribute, while the
    // article selectors match rendered cards.
    await page.locator('#post-card-copy_1[data-placeholder]').waitFor();
    // With 0 digits the two heights must differ by less than half a pixel, or the cards below
    // would move.
    expect(await height()).toBeCloseTo(renderedHeight, 0);
    await expect.poll(() => page.locator('article[id^=post-card-]').count()).toBeLessThan(40);

    await page.evaluate(() => scrollTo(0, 0));
    // The untouched card is rendered again and is collapsed, while the used one still has its text
    // expanded.
    await untouched.getByRole('button', { name: 'Read more' }).waitFor();
    await used.getByRole('button', { name: 'Show less' }).waitFor();
    expect(errors).toEqual([]);
  });

  test('Home is where the reader left it after a visit to Promote, and a tap on its tab leads to the top', async () => {
    const { page, errors } = await visit();
    const { posts } = await (await apiAs(page, 'tobi'))('GET', '/api/posts/feed?limit=50');
    // Wraps around when there are fewer than 60 posts: with 25, copy_40 would show posts[15].
    const copies = Array.from({ length: 60 }, (_, index) => ({ ...posts[index % posts.length], id: `copy_${index}` }));
    await page.route('**/api/posts/feed?*', (route) => respondWith(route, copies));
    await openHome(page, 'tobi');
    const card = page.locator('article#post-card-copy_40');
    // Found by id alone, because the card may still be a placeholder until it is scrolled into
    // view.
    await page.locator('#post-card-copy_40').scrollIntoViewIfNeeded();
    await card.getByTitle(/^Promote post to/).click();
    await card.waitFor({ state: 'detached' });
    // As painted: while other cards are still being rendered, the browser corrects the scroll position once a frame.
    const top = () =>
      card.evaluate(
        (element) =>
          new Promise((resolve) => {
            // A new observer reports once without any scrolling, with the position that the frame
            // was laid out with.
            new IntersectionObserver(([entry]) => resolve(Math.round(entry?.boundingClientRect.top ?? 0))).observe(element);
          }),
      );

    await clickButton(page, 'Back');
    await card.waitFor();
    const place = await top();
    expect(place).toBeLessThan(844);
    await clickButton(page, 'Profile');
    await card.waitFor({ state: 'detached' });
    await clickButton(page, 'Home');
    await card.waitFor();
    // The rounded pixels must match exactly: leaving through another tab has to restore the same
    // place.
    expect(await top()).toBe(place);

    await clickButton(page, 'Home');
    await expect.poll(() => page.evaluate(() => scrollY)).toBe(0);
    expect(errors).toEqual([]);
  });

  test('the ranked page changes nothing on the screen, also for a reader who only looks at it, and follows below', async () => {
    const { page } = await visit();
    await openHome(page, 'kwame');
    await page.addInitScript(watchLayoutShifts);
    // Resolves with the intercepted route, which stays unanswered until the test fulfils it, so
    // the first cards can be recorded before the ranked ones arrive.
    const ranked = Promise.withResolvers<Route>();
    await page.route('**/api/posts/feed?*ranked=1', ranked.resolve);
    await page.reload();
    const request = await ranked.promise;
    await waitForCards(page);
    const before = await cardIds(page);

    const { posts } = await (await apiAs(page, 'kwame'))('GET', '/api/posts/feed?tab=foryou&limit=20');
    // Reversed, to make a change of order show below the first card, which itself has to stay.
    await respondWith(request, posts.toReversed());
    await expect.poll(() => cardIds(page)).not.toEqual(before);
    expect((await cardIds(page))[0]).toBe(before[0]);
    await waitForCards(page);
    expect(await page.evaluate(() => window.layoutShift)).toBeLessThan(0.1);
  });

  test('behind the splash screen, the ranked page loads at once', async () => {
    const { page } = await visit();
    await openHome(page, 'kwame');
    await page.addInitScript(watchLayoutShifts);
    await page.evaluate(() => sessionStorage.removeItem('kelumi_splash_shown'));
    const pages: string[] = [];
    page.on('request', (request) => request.url().includes('/api/posts/feed?') && pages.push(request.url()));
    // Paused, so that the splash screen cannot time out before its greeting has been seen.
    await page.clock.install({ time: Date.now() - 600_000 });
    // The clock was installed 600,000 ms, or 10 minutes, in the past because pauseAt can only move
    // time forward.
    await page.clock.pauseAt(Date.now());
    await page.reload();
    const splash = page.locator('.splash-group');
    await splash.getByText(/Kwame/).first().waitFor();
    await page.clock.resume();
    await waitForCards(page);
    await splash.waitFor({ state: 'detached' });
    // A single entry: the unranked page must not be requested first.
    expect(pages).toEqual([expect.stringContaining('ranked=1')]);
    expect(await page.evaluate(() => window.layoutShift)).toBeLessThan(0.1);
  });

  test('a feed and a video player that failed to load are retried when the network returns', async () => {
    const { page } = await visit();
    await openHome(page);
    // As if the page had just reloaded itself, so that a failed chunk does not reload it again.
    await page.addInitScript(() => {
      sessionStorage.setItem('kelumi_chunk_reloaded', 'true');
      // Keeps the app from clearing the flag that was just set.
      Storage.prototype.removeItem = () => {};
    });
    const [feed, player] = ['**/api/posts/feed?*', /\/assets\/FeedVideoPlayer-/];
    // A single video, so that no other card has a request for the player in flight.
    const { posts } = await (await apiAs(page, 'tobi'))('GET', '/api/posts/feed?limit=50');
    const video = posts.find(({ caption }: { caption: string }) => caption.includes('The band is ready'));
    let isOnline = false;
    // The variable is read at each request, so the same route fails at first and answers after the
    // switch. The browser itself stays connected; the online event is sent by hand.
    await page.route(feed, (route) => (isOnline ? respondWith(route, [video]) : route.abort()));
    await page.route(player, (route) => route.abort());
    const announceOnline = () => page.evaluate(() => dispatchEvent(new Event('online')));
    await page.reload();
    await page.getByText("We couldn't load the Home feed.").waitFor();

    isOnline = true;
    await announceOnline();
    const card = cards(page).first();
    await card.getByText('Could not open this.').waitFor();
    await page.unroute(player);
    // A request that began before can still fail, and would take a single retry with it.
    const showsVideo = async () => {
      await announceOnline();
      // isVisible returns at once, so the poll repeats both the event and the check.
      return card.locator('video').isVisible();
    };
    await expect.poll(showsVideo).toBe(true);
  });

  test('search: a guest is asked to sign in, Enter shows the posts, and the arrow keys reach people', async () => {
    const { page, errors } = await visit();
    const field = page.getByPlaceholder('Search');
    const panel = page.getByRole('heading', { name: 'Recent Searches' });
    await openHome(page);
    await field.fill('amara');
    await page.getByText('Sign in to search people.').waitFor();
    await field.press('Enter');
    await panel.waitFor({ state: 'detached' });
    await cards(page).first().getByText('@amara').waitFor();

    await openHome(page, 'tobi');
    await field.fill('zainab');
    const person = page.getByRole('region', { name: 'Creator Profiles Found' }).getByRole('button', { name: /Zainab Bello/ });
    await person.waitFor();
    await field.press('ArrowDown');
    await person.and(page.locator(':focus')).waitFor();
    // Moving the focus to a card closes the panel, though the search itself stays open until its
    // own button is clicked.
    await cards(page).first().getByRole('button', { name: 'More options' }).focus();
    await panel.waitFor({ state: 'detached' });
    await clickButton(page, 'Close search');

    await page.getByRole('button', { name: 'Skip to navigation' }).press('Enter');
    await page.getByRole('navigation', { name: 'Main' }).locator(':focus').waitFor();
    expect(errors).toEqual([]);
  });
});
