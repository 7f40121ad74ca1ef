/*
 * Checks the frame around the app's screens in a real browser: paging the feed, moving between
 * tabs, focus, overlays, lost connections and switching accounts. Many tests intercept the page's
 * requests to shrink, hold, refuse or abort them, which makes loading states last long enough to
 * be observed. Where a failure is not provoked on purpose, a test usually ends by checking that
 * the page reported no errors.
 */
import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { PASSWORD } from '../scripts/demo/client.ts';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { cards, clickButton, createAccount, openHome, seeToast, waitForCards } from './testing/home.ts';
import { swipe } from './testing/touch.ts';

/**
 * Found by its accessible name, so a count of zero means that the guest has not been asked yet.
 */
const signUp = (page: Page) => page.getByRole('dialog', { name: 'Welcome to Kelumi' });
/**
 * The pressed state tells a liked post from one that is not, whatever follows 'Like,' in the
 * label.
 */
const likes = (page: Page, pressed: boolean) => page.getByRole('button', { name: /^Like,/, pressed });
/** Lowers the page size, so that the demo's posts fill several pages. */
const shrinkFeedPages = (page: Page) =>
  page.route('**/api/posts/feed?*', (route) => route.continue({ url: route.request().url().replace('limit=20', 'limit=4') }));

/** Holds the page's requests for `url`. Returns a function that waits for the next one. */
async function holdRequests(page: Page, url: string | RegExp): Promise<() => Promise<Route>> {
  // Works as a queue: the handler adds requests at the end, and the returned function takes them
  // from the front. A held request stays pending until the test continues or aborts it.
  const held: Route[] = [];
  await page.route(url, (route) => void held.push(route));
  return async () => {
    // Waiting for a non-empty queue is what makes the cast below hold. As shift removes the
    // request, the next call waits for a new one and never returns the same route twice.
    await expect.poll(() => held.length).toBeGreaterThan(0);
    return held.shift() as Route;
  };
}

describeInBrowser('the shell', serveDemo, ({ visit }) => {
  test('a guest pages through Home, and is asked to sign up on members-only tabs and after five posts', async () => {
    const { page, errors } = await visit();
    await shrinkFeedPages(page);
    await openHome(page);
    await clickButton(page, 'Messages');
    await signUp(page).waitFor();

    // Reloading gets rid of the sheet that the Messages tab raised, so that the next one can only
    // come from scrolling.
    await page.reload();
    await cards(page).first().waitFor();
    expect(await signUp(page).count()).toBe(0);
    // Scrolls in small steps, so that the sheet appears close to the post that triggers it. Only
    // the sheet or the test's time limit ends the loop.
    while ((await signUp(page).count()) === 0) await page.mouse.wheel(0, 300);
    const tops = await cards(page).evaluateAll((all) => all.map((card) => card.getBoundingClientRect().top));
    // Counts the cards that the guest has reached: those starting less than 844 pixels below the
    // top of the window. Cards already scrolled past have a negative top and count too.
    expect(tops.filter((top) => top < 844).length).toBeGreaterThanOrEqual(5);
    expect(errors).toEqual([]);
  });

  test('a member pages to the end of the feed, and sees why a like was rejected', async () => {
    const { page, errors } = await visit();
    await shrinkFeedPages(page);
    await openHome(page, 'tobi');
    // Asks for up to 50 posts at once to learn the total. The route above does not alter this
    // request, because its address has no 'limit=20'. More than ten posts means at least three
    // pages of four.
    const all = await page.evaluate(async () => (await (await fetch('/api/posts/feed?limit=50')).json()).data.count);
    expect(all).toBeGreaterThan(10);
    // Scrolling to the last card makes the feed load more, so the poll repeats this until the
    // number of cards equals the total.
    const reachEnd = async () => {
      await cards(page).last().scrollIntoViewIfNeeded();
      return cards(page).count();
    };
    await expect.poll(reachEnd).toBe(all);

    const error = { code: 'FORBIDDEN', message: 'Likes are closed.' };
    // Answers each engagement request in the browser, so the like never reaches the server.
    await page.route('**/engagement', (route) => route.fulfill({ status: 403, json: { success: false, error } }));
    // The last cards may still be placeholders.
    await waitForCards(page);
    const unliked = page.getByRole('button', { name: /^Like,/, pressed: false });
    // The card is pinned by its id before the click. A locator for the first card without a like
    // would move on to another card as soon as this one showed as liked.
    const cardId = await cards(page).filter({ has: unliked }).first().getAttribute('id');
    const like = page.locator(`#${cardId}`).locator(unliked);
    await like.click();
    await page.getByText(error.message).waitFor();
    // The locator matches only an unpressed button, so this waits for the same card to end up
    // without the like.
    await like.waitFor();
    expect(errors).toEqual([]);
  });

  test('a reader who waits at the end of the list is not scrolled past the next page when it arrives', async () => {
    const { page } = await visit();
    await shrinkFeedPages(page);
    const requests: Route[] = [];
    // Playwright asks the route added last first, so requests for later pages stop here before the
    // page-size route sees them.
    await page.route('**/api/posts/feed?*cursor=*', (route) => void requests.push(route));
    await openHome(page, 'tobi');
    const scrollToEnd = () => page.evaluate(() => scrollTo(0, document.documentElement.scrollHeight));
    // Scrolls again on each try, since the page can still grow, until the request for the next
    // page is being held.
    await expect.poll(() => scrollToEnd().then(() => requests.length)).toBeGreaterThan(0);
    const loaded = await cards(page).count();
    const lastCardBottom = () =>
      cards(page)
        .last()
        .evaluate((card) => card.getBoundingClientRect().bottom);
    // Only the skeletons are on screen.
    await expect.poll(() => scrollToEnd().then(lastCardBottom)).toBeLessThan(0);

    // Hands the request to the route added earlier, which still has to lower its page size.
    // Calling continue here would skip that and load a page of 20.
    await requests[0]?.fallback();
    // Indexes start at zero: with four cards loaded, the new ones are 4, 5 and 6, and loaded + 2
    // is the third.
    await cards(page)
      .nth(loaded + 2)
      .waitFor();
    await waitForCards(page);
    const thirdNewCard = await cards(page)
      .nth(loaded + 2)
      .boundingBox();
    // Had the window stayed at the end of the list, the new cards would have been pushed in above
    // it and the third would have a negative position.
    expect(thirdNewCard?.y).toBeGreaterThan(0);
  });

  test('a shared link opens its post on top, until a pull refreshes the feed', async () => {
    const { page, errors } = await visit();
    await openHome(page);
    // The last post of the list is shared, because finding it on top then cannot be the normal
    // order.
    const ids = await cards(page).evaluateAll((all) => all.map(({ id }) => id));
    const topId = () => cards(page).first().getAttribute('id');
    await page.goto(new URL(`/?post=${ids.at(-1)?.replace('post-card-', '')}`, page.url()).href);
    await expect.poll(topId).toBe(ids.at(-1));

    // Polled, because a pull right after a scroll is ignored.
    const pull = async () => {
      await swipe(page, { x: 250, y: 110 }, 0, 150);
      return topId();
    };
    // The shared post has to give up the top place to the post that was first before.
    await expect.poll(pull).toBe(ids[0]);
    expect(errors).toEqual([]);
  });

  test('a new screen gets the focus on its heading and names the page, and Home gets it back on the post that was left', async () => {
    const { page, errors } = await visit();
    await openHome(page, 'sipho');
    // Requires role, name and focus on the same element, and waits because the focus moves only
    // after the new screen has been drawn.
    const focused = (role: 'heading' | 'article' | 'textbox', name: string) =>
      page.getByRole(role, { name }).and(page.locator(':focus')).waitFor();
    // The fourth card lies far enough down that returning to it has to scroll the page, which the
    // scrollY check confirms.
    const card = cards(page).nth(3);
    // 'Post by' is cut from the label, and the remaining name is expected in the profile heading,
    // the page title and, after going back, the focused card.
    const name = (await card.getAttribute('aria-label'))?.replace('Post by ', '') ?? '';
    await card.getByRole('button', { name }).first().press('Enter');
    await focused('heading', name);
    expect(await page.title()).toBe(`${name} | Kelumi`);
    await page.goBack();
    await focused('article', `Post by ${name}`);
    expect(await page.evaluate(() => scrollY)).toBeGreaterThan(0);

    await clickButton(page, /^Messages/);
    await focused('heading', 'Messages');
    // One Tab from the heading must reach the search field, which shows that the focus really sits
    // at the start of the screen.
    await page.keyboard.press('Tab');
    await focused('textbox', 'Search chats');
    expect(errors).toEqual([]);
  });

  test('going offline shows a banner, and an overlay that fails to load leaves the feed usable', async () => {
    const { page } = await visit();
    // On "localhost" the app assumes that it is online. The service worker is removed so that no chunk is cached.
    await page.addInitScript(() => Reflect.deleteProperty(Navigator.prototype, 'serviceWorker'));
    // Comes after the init script, which takes effect only on pages loaded later, and before
    // openHome, because browser storage is separate for each origin.
    await page.goto(page.url().replace('localhost', '127.0.0.1'));
    await openHome(page, 'zainab');
    await page.context().setOffline(true);
    await page.getByText('You are offline').waitFor();
    await clickButton(page, /^Notifications/);
    // A card whose video player was still loading shows the same sentence, so look among the toasts only.
    await seeToast(page, 'Could not open this. Check your connection and try again.');
    expect(await cards(page).first().isVisible()).toBe(true);

    await page.context().setOffline(false);
    await page.getByText('You are offline').waitFor({ state: 'detached' });
    // The same button has to work once the connection is back, so the failed load must not be
    // remembered.
    await clickButton(page, /^Notifications/);
    await page.getByRole('dialog', { name: 'Notifications' }).waitFor();
  });

  test('an overlay that is still loading covers the one below it, and Escape cancels only the wait', async () => {
    const { page, errors } = await visit();
    await openHome(page, 'tobi');
    await cards(page)
      .getByRole('button', { name: /^Open picture by/ })
      .first()
      .press('Enter');
    const viewer = page.getByRole('dialog', { name: /^Post by/ });
    await viewer.waitFor();
    // Set up only now that the viewer is open, so that the drawer's chunk is the one being held.
    const nextRequest = await holdRequests(page, /\/assets\/CommentsDrawer-/);
    const comments = viewer.getByRole('button', { name: /^Comments,/ });
    await comments.click();
    // A trial click performs Playwright's checks without clicking. It fails if the viewer covers
    // the button, so it shows that the waiting overlay is on top.
    await page.getByRole('button', { name: 'Cancel' }).click({ trial: true });
    await page.keyboard.press('Escape');
    // Focus on the button inside the viewer shows that Escape ended the wait but left the viewer
    // open.
    await comments.and(page.locator(':focus')).waitFor();
    await comments.click();
    await page.getByRole('status', { name: 'Opening' }).waitFor();
    // Takes the oldest held request, the one that the first, cancelled click caused. Letting it
    // through must now open the comments.
    await (await nextRequest()).continue();
    await page.getByRole('button', { name: 'Close comments' }).waitFor();
    expect(errors).toEqual([]);
  });

  test('a tab shows its fallback while loading, and a failed chunk leaves the app usable and is retried', async () => {
    const { page } = await visit();
    await openHome(page, 'tobi');
    const nextRequest = await holdRequests(page, /\/assets\/(StoreSection|ProfilePage|ReelsPage)-.+js$/);
    // As if the page had just reloaded itself, so that a failed chunk does not reload it again.
    await page.evaluate(() => {
      sessionStorage.setItem('kelumi_chunk_reloaded', 'true');
      // Keeps the flag in place even if the app tries to clear it. The replacement affects local
      // storage as well, for as long as this page lives.
      Storage.prototype.removeItem = () => {};
    });
    const failure = page.getByRole('alert').getByText('Could not open this. Check your connection and try again.');

    await clickButton(page, 'Store');
    await page.getByRole('status', { name: 'Loading Kelumi section' }).waitFor();
    // The feed is gone while the store loads, so the fallback replaces the old screen here, unlike
    // for the profile below.
    expect(await cards(page).count()).toBe(0);
    await (await nextRequest()).abort();
    await failure.waitFor();
    await clickButton(page, 'Home');
    await cards(page).first().waitFor();
    await clickButton(page, 'Store');
    // The aborted request has left the queue, so this passes only if the second tap asks for the
    // chunk again.
    await (await nextRequest()).continue();
    await page.getByRole('heading', { name: 'KELUMI Creator Store' }).waitFor();

    // The profile has no fallback: the previous screen stays, with its header.
    await clickButton(page, 'Profile');
    const profile = await nextRequest();
    expect(await page.getByRole('heading', { name: 'KELUMI Creator Store' }).isVisible()).toBe(true);
    expect(await page.getByRole('banner').isVisible()).toBe(true);
    await profile.abort();
    await failure.waitFor();
    await clickButton(page, 'Try again');
    await (await nextRequest()).continue();
    await page.getByRole('button', { name: 'Switch or add account' }).waitFor();

    // The bar changes with the page: "Messages" takes the place of "Reels", where a second tap would open it.
    await clickButton(page, 'Reels');
    const reels = await nextRequest();
    // The second tap comes while the chunk is held. It must still find 'Reels' in its place, so
    // the bar may not change before the page does.
    await clickButton(page, 'Reels');
    await reels.continue();
    await page.getByRole('heading', { name: 'Reels', exact: true }).waitFor();
  });

  test('two accounts on one device do not share state', async () => {
    const { page, errors } = await visit();
    await createAccount(page, 'new_here');
    await openHome(page, 'amara');
    // The digit in the label means that amara's unread count has loaded, so there is state of hers
    // that could leak into the next account.
    await clickButton(page, /^Messages, \d/);
    await clickButton(page, 'Profile');
    await clickButton(page, 'Switch or add account');
    await clickButton(page, /^Sign in to existing account/);
    await page.getByLabel('Username, Email, or Phone').fill('new_here');
    await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
    await clickButton(page, 'Sign In');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await clickButton(page, 'Home');
    // Waiting for an unpressed button first proves that the feed is there. On a page without
    // posts, the count of zero below would pass for nothing.
    await likes(page, false).first().waitFor();
    expect(await likes(page, true).count()).toBe(0);
    await clickButton(page, 'Messages');

    await clickButton(page, 'Profile');
    await clickButton(page, 'Switch or add account');
    // Going back needs no password, as the account is still listed on this device. Her likes must
    // then show again.
    await clickButton(page, /^amara/);
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await clickButton(page, 'Home');
    await likes(page, true).first().waitFor();
    expect(errors).toEqual([]);
  });
});
