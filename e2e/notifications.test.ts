/*
 * Checks in a real browser that what other accounts do reaches an open page, both as badge counts
 * and in the notifications dialog. The account under test acts through the page, while the others
 * act through API callers from `apiAs`, so activity arrives as it would from another device.
 * Results are then compared on both sides, in the page and in the server's answers. The activity
 * has to start after the page is listening, so the order of the steps matters.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { apiAs, clickButton, createAccount, openApp, openHome, seeToast } from './testing/home.ts';

const list = (page: Page) => page.getByRole('dialog', { name: 'Notifications' });

describeInBrowser('notifications', serveDemo, ({ visit }) => {
  test('new activity updates the badges, and a liked comment opens under its post even if that is not on Home', async () => {
    const { page, errors } = await visit();
    await createAccount(page, 'ife');
    const [ife, tobi] = [await apiAs(page, 'ife'), await apiAs(page, 'tobi')];
    // Cuts the page's first feed request from 20 posts to 3, so that some posts of the feed are
    // certain to be missing from Home. The direct request below asks for 50 and so is not affected
    // by the replacement.
    await page.route('**/api/posts/feed?*', (route) => route.continue({ url: route.request().url().replace('limit=20', 'limit=3') }));
    // The listener is registered before the page opens, because the socket could otherwise connect
    // and receive its first frame unnoticed.
    const inboxIsReady = new Promise((resolve) => page.on('websocket', (socket) => socket.on('framereceived', resolve)));
    await openHome(page, 'ife');
    await inboxIsReady;

    const { posts } = await tobi('GET', '/api/posts/feed?limit=50');
    const shown = await page.locator('[id^=post-card-]').evaluateAll((all) => all.map(({ id }) => id));
    // Takes the last post of the feed that has no card on the page. If all of them had one, `post`
    // would be undefined and the next line would throw.
    const post = posts.findLast(({ id }: { id: string }) => !shown.includes(`post-card-${id}`));
    const engagement = `/api/posts/${post.id}/engagement`;
    const { comments } = await ife('POST', engagement, { action: 'comment', text: 'Still my favourite' });
    await tobi('POST', engagement, { action: 'comment_like', commentId: comments.at(-1).id, liked: true });
    const [{ id: ifeId }] = await tobi('GET', '/api/social/search?q=ife');
    const conversation = await tobi('POST', `/api/messages/conversations/${ifeId}`);
    await tobi('POST', `/api/messages/conversations/${conversation.id}/messages`, { text: 'Welcome!' });
    await page.getByRole('button', { name: /^Messages, 1/ }).waitFor();

    await clickButton(page, /^Notifications, 2/);
    await expect.poll(() => ife('GET', '/api/notifications/unread-count')).toEqual({ count: 0 });
    await clickButton(page, /^tobi liked your comment/);
    await page.getByRole('dialog').getByText('Still my favourite').waitFor();
    expect(errors).toEqual([]);
  });

  test('a follow-back survives the next refresh, and the list is cleared only after the server confirms', async () => {
    const { page, errors } = await visit();
    await createAccount(page, 'femi');
    await (await apiAs(page, 'tobi'))('POST', '/api/social/femi/follow');
    const femi = await apiAs(page, 'femi');
    const follows = async () => (await femi('GET', '/api/social/relationship/tobi')).following;
    await openApp(page, '/', 'femi');
    await clickButton(page, /^Notifications/);

    await list(page).getByRole('button', { name: 'Follow Tobi Ade' }).click();
    await seeToast(page, 'Following @tobi');
    await expect.poll(follows).toBe(true);
    // A second follower makes the open list refresh. The button must still read "Following Tobi
    // Ade" afterwards, which shows that the follow-back was not overwritten.
    await (await apiAs(page, 'kwame'))('POST', '/api/social/femi/follow');
    await list(page).getByText('kwame').first().waitFor();
    await list(page).getByRole('button', { name: 'Following Tobi Ade' }).click();
    await expect.poll(follows).toBe(false);

    // Fails a single request, so the first "Clear all" is refused and the second reaches the
    // server. The pattern has no trailing wildcard and leaves `/unread-count` alone.
    await page.route('**/api/notifications', (route) => route.abort(), { times: 1 });
    await clickButton(page, 'Clear all');
    await seeToast(page, 'Could not clear notifications.');
    // Both follows, by tobi and kwame, must still be listed, without a success message.
    expect([await list(page).getByRole('listitem').count(), await page.getByText('Notifications cleared').count()]).toEqual([2, 0]);
    await clickButton(page, 'Clear all');
    await seeToast(page, 'Notifications cleared');
    await list(page).getByText('No notifications yet').waitFor();
    expect(await femi('GET', '/api/notifications')).toEqual([]);
    expect(errors).toEqual([]);
  });
});
