/*
 * Tests the journal as a dialog in the app and as pages under /blog, with and without answers from
 * its API. A stub intercepts the API requests, logs them, and can hold its answers back, which
 * lets a test move to another article while replies are pending. Once the stub is removed,
 * articles still open but posting a comment is refused. Head tags are read from the live document,
 * to compare them before and after a visit or with expected values.
 */
import type { Locator, Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { clickButton, openHome, pressEscape } from './testing/home.ts';
import { swipe } from './testing/touch.ts';

const BICYCLE = 'He Sold His Car to Buy a Bicycle';
const MISSED_CALL = 'The Missed Call Was Free';
const NEW = 'A <i>new</i> article';
const UNAVAILABLE = 'The discussion is temporarily unavailable.';

const seeTitle = (page: Page, name: string) => page.getByRole('heading', { level: 1, name }).waitFor();
const commentField = (page: Page) => page.getByLabel('Write a comment');

/** The page's title and its tags for search engines and link previews. */
const headOf = (page: Page) =>
  page.evaluate(() => {
    const tags = [...document.head.querySelectorAll('meta, link[rel=canonical]')].map((tag) => {
      // Takes whichever of these attributes exist, in this order, so the key comes before its
      // value: a meta with property og:url and content X gives ['og:url', X], a canonical link
      // gives ['canonical', its href].
      const [key, value] = ['name', 'property', 'rel', 'content', 'href'].flatMap((name) => tag.getAttribute(name) ?? []);
      return [key, value];
    });
    return { title: document.title, ...Object.fromEntries(tags) };
  });

/** Moves a finger to the left, starting in the middle of an element. */
async function swipeLeft(page: Page, start: Locator): Promise<void> {
  // Touch positions are relative to the viewport, so the element has to be in view before it is
  // measured.
  await start.scrollIntoViewIfNeeded();
  const { x = 0, y = 0, width = 0, height = 0 } = (await start.boundingBox()) ?? {};
  await swipe(page, { x: x + width / 2, y: y + height / 2 }, -130, 0);
}

const JOURNAL_API = '**/api/blog/**';

/** Stands in for a journal server. Its articles and comments are hostile. */
async function serveJournal(page: Page) {
  const requests: string[] = [];
  // publishedAt is no valid date and the cover is a script URL, so the page has to cope with both
  // without an error.
  const article = {
    id: 'blog_new',
    slug: 'new',
    category: 'News',
    title: NEW,
    excerpt: 'Excerpt',
    bodyMarkdown: 'Before <img src=x onerror="alert(1)"> [after](javascript:alert(1))',
    coverImageUrl: 'javascript:alert(1)',
    seoTitle: null,
    publishedAt: 'never',
    updatedAt: 0,
  };
  const comment = (id: string, body: string) => ({
    id: `blogc_${id}`,
    authorId: 'usr_reader',
    authorName: 'Reader',
    username: '',
    avatarUrl: 'javascript:alert(1)',
    body,
    createdAt: 'never',
    canReceiveTips: true,
  });
  let held: Promise<void> | undefined;
  /** Delays all responses until the returned function is called. */
  const hold = () => {
    // The promise stays in place after it resolves, and awaiting a resolved promise does not
    // block, so later requests pass again.
    const { promise, resolve } = Promise.withResolvers<void>();
    held = promise;
    return resolve;
  };
  await page.route(JOURNAL_API, async (route: Route) => {
    const request = route.request();
    // /api/blog/posts/new/comments becomes /new/comments, and the list of articles becomes an
    // empty string, which selects the list below.
    const path = new URL(request.url()).pathname.replace('/api/blog/posts', '');
    requests.push(`${request.method()} ${path} ${request.headers().authorization ? 'with' : 'without'} a token`);
    // The request is logged before this wait, so a held one already appears in the log.
    await held;
    if (request.method() === 'POST') {
      const { body } = request.postDataJSON();
      await route.fulfill({ json: { success: true, data: { comment: comment('posted', body) } } });
    } else if (path.endsWith('/comments')) {
      // The path in the text shows which article the displayed comments were requested for.
      await route.fulfill({ json: { comments: [comment('first', `<b>On ${path}</b>`)] } });
    } else {
      // Whichever article is requested, the answer is the same one, so a late answer that was
      // applied would change the title.
      await route.fulfill({ json: path ? { data: { post: article } } : { data: { posts: [article] } } });
    }
  });
  return { requests, hold };
}

describeInBrowser('the journal', serveDemo, ({ visit }) => {
  test('opens in the app, tips the author of a comment, and leaves the page as it was', async () => {
    const { page, errors } = await visit();
    await openHome(page, 'amara');
    const before = await headOf(page);
    const journal = page.getByRole('dialog', { name: 'Kelumi Editorial' });
    await serveJournal(page);
    await clickButton(page, 'Editorial');
    await page.getByRole('link', { name: NEW }).click();
    await clickButton(page, 'Tip this comment');
    const tip = page.getByRole('dialog', { name: 'Tip to Reader' });
    // The comment has an empty username, for which the dialog shows this handle.
    await tip.getByText('@creator').waitFor();
    await pressEscape(tip);
    await clickButton(page, 'Close Editorial');
    await journal.waitFor({ state: 'detached' });

    // Without a journal server.
    await page.unroute(JOURNAL_API);
    await clickButton(page, 'Editorial');
    await clickButton(page, 'Creator Playbook');
    await expect.poll(() => journal.getByRole('img', { name: / — article preview$/ }).count()).toBe(2);
    await page.getByLabel('Search articles').fill('bicycle');
    await journal.getByRole('link', { name: BICYCLE }).click();
    await seeTitle(page, BICYCLE);
    await expect.poll(() => page.title()).toBe('Going Viral or Being Missed: A Lagos Lesson | Kelumi Journal');
    expect(await page.getByRole('button', { name: 'Previous article' }).isDisabled()).toBe(true);
    await commentField(page).fill('I know a collector, too.');
    // A swipe that starts in the text field must not turn the page; the title is checked again
    // after the refusal.
    await swipeLeft(page, commentField(page));
    // Starts to listen before the click, or a fast response could be missed.
    const refusal = page.waitForResponse((response) => response.request().method() === 'POST' && response.url().includes('/api/blog/'));
    await Promise.all([refusal, clickButton(page, 'Post comment')]);
    await page.getByText(UNAVAILABLE).waitFor();
    await seeTitle(page, BICYCLE);
    await swipeLeft(page, journal.getByText('A video that goes viral is a very good car.'));
    await seeTitle(page, MISSED_CALL);
    // The draft survives both the refused post and the change of article.
    expect(await commentField(page).inputValue()).toBe('I know a collector, too.');
    await clickButton(page, 'Close Editorial');
    await journal.waitFor({ state: 'detached' });
    await expect.poll(() => headOf(page)).toEqual(before);
    expect(errors).toEqual([]);
  });

  test('shows a server’s articles and comments as plain text, and drops what arrives late', async () => {
    const { page, errors } = await visit();
    await page.evaluate(() => localStorage.setItem('kelumi_token', 'token'));
    const { requests, hold } = await serveJournal(page);
    const { origin } = new URL(page.url());
    await page.goto(`${origin}/blog/new`);
    await seeTitle(page, NEW);
    await page.getByText('Before <img src=x onerror="alert(1)"> [after](javascript:alert(1))').waitFor();
    await page.getByText('<b>On /new/comments</b>').waitFor();
    expect(await page.locator('[src^="javascript:"], [href^="javascript:"]').count()).toBe(0);
    // Sets ignore repeated requests and their order. The article is fetched without the token even
    // though one is stored.
    expect(new Set(requests)).toEqual(new Set(['GET /new without a token', 'GET /new/comments with a token']));

    const release = hold();
    await page.goto(`${origin}/blog/he-sold-his-car-to-buy-a-bicycle`);
    // Shown while the journal's responses are held, so this article does not depend on the server.
    await seeTitle(page, BICYCLE);
    await commentField(page).fill('  Late  ');
    await clickButton(page, 'Post comment');
    // Makes sure that the post is under way before the article is left.
    await page.getByRole('button', { name: 'Posting…' }).waitFor();
    await clickButton(page, 'Swipe left or tap for next');
    await seeTitle(page, MISSED_CALL);
    release();
    await page.getByRole('button', { name: 'Post comment' }).waitFor();
    await page.getByText('<b>On /the-missed-call-was-free/comments</b>').waitFor();
    await seeTitle(page, MISSED_CALL);
    // The reply to the post arrives after the change of article, so it must not be added to this
    // one's comments.
    expect(await page.getByText('Late', { exact: true }).count()).toBe(0);

    // The counterpart: a reply that arrives while its article is open goes to the top of the list
    // and empties the field.
    await commentField(page).fill('  In time  ');
    await clickButton(page, 'Post comment');
    await expect.poll(() => page.getByRole('listitem').first().textContent()).toContain('In time');
    expect(await commentField(page).inputValue()).toBe('');
    expect(errors).toEqual([]);
  });

  test('is a site of its own, which describes each page to search engines and in link previews', async () => {
    // The path ends in an incomplete percent escape, which decodeURIComponent rejects with an
    // exception.
    const { page, errors } = await visit('/blog/%E0%A4%A');
    const { origin } = new URL(page.url());
    // toMatchObject ignores tags that are not listed, and polling allows for a head that is
    // updated after the heading appears.
    const seeHead = (path: string, title: string, description: RegExp, more: object) =>
      expect
        .poll(() => headOf(page))
        .toMatchObject({
          title,
          description: expect.stringMatching(description),
          canonical: origin + path,
          'og:type': 'article',
          'og:title': title,
          'og:description': expect.stringMatching(description),
          'og:url': origin + path,
          ...more,
        });
    await seeTitle(page, 'Article unavailable');
    await page.getByRole('link', { name: 'Return to the journal' }).click();
    await seeTitle(page, 'Ideas for people building what’s next.');
    const card = { 'twitter:card': 'summary' };
    await seeHead('/blog', 'Kelumi Journal — Ideas for Africa’s Creator Economy', /^Creator playbooks/, card);

    await page.getByRole('link', { name: MISSED_CALL }).click();
    await seeTitle(page, MISSED_CALL);
    // Loads the article directly, as a visitor with a link would, rather than through navigation
    // inside the site.
    await page.reload();
    const picture = `${origin}/journal/night-plan.jpg`;
    const pictureCard = { 'twitter:card': 'summary_large_image', 'og:image': picture, 'twitter:image': picture };
    const title = 'Flashing, Beeping and the Price of Mobile Data | Kelumi Journal';
    await seeHead('/blog/the-missed-call-was-free', title, /^Your audience buys/, pictureCard);
    expect(errors).toEqual([]);
  });
});
