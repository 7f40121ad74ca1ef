/*
 * Drives the growth dashboard through joining, sharing, applying as a partner and administering,
 * with a fake service answering at the network layer. The first test leaves that fake out to see
 * how the page copes without one. In the other two, reply closures hold the server's state, so the
 * order of clicks decides what the next response contains. Requests and shared content are
 * collected in arrays and compared whole, which also catches duplicates.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { clickButton, openApp, see, seeToast } from './testing/home.ts';

const CODE = '0123456789abcdef01234567';
const LINK = { id: 'link_1', code: CODE, label: 'Main link', url: `https://app.kelumi.example/?growth=${CODE}` };
/**
 * Months count from zero, so this is noon UTC on 5 March 2026. Noon keeps the calendar day the
 * same in most time zones, which the expected text "Submitted 5 Mar 2026" relies on.
 */
const DAY = Date.UTC(2026, 2, 5, 12);

/** Both clicks arrive before the page can re-render. */
const doubleTap = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).evaluate((button: HTMLElement) => {
    // A button that is disabled only by the next render would let the second click through, and
    // callers expect a single request.
    button.click();
    button.click();
  });
const chooseSection = (page: Page, label: string) => page.getByLabel('Dashboard section').selectOption({ label });

/** Opens the growth tab from the wallet, which is its only entry. */
async function openGrowth(page: Page, username: string): Promise<void> {
  await openApp(page, '/', username);
  await clickButton(page, 'Creator Wallet & Earnings');
  await clickButton(page, 'Growth earnings and referral links');
  await see(page, 'Invite friends to join Kelumi');
  // The heading is hidden until the figures have loaded.
  await page.getByRole('heading', { name: 'Invite friends' }).and(page.locator(':focus')).waitFor();
}

/** Stands in for the referral programme, which the server does not have. A string is the message of a 401 response. */
async function serveGrowth(page: Page, reply: (path: string, body: Record<string, unknown>) => object | string): Promise<void> {
  await page.route('**/api/growth/**', (route) => {
    // The pathname keeps its percent-encoding, so "/api/growth/admin/applications/application%2F1"
    // becomes "admin/applications/application%2F1".
    const path = new URL(route.request().url()).pathname.replace('/api/growth/', '');
    // A request without a body gives null here, whatever the type says, so replies must check the
    // body before reading from it.
    const result = reply(path, route.request().postDataJSON());
    return typeof result === 'string'
      ? route.fulfill({ status: 401, json: { success: false, error: { message: result } } })
      : route.fulfill({ json: { success: true, data: result } });
  });
}

/** Collects what the page copies and shares. With `failure`, there is a system share sheet that rejects with this exception. */
async function recordSharing(page: Page, failure?: 'AbortError' | 'InvalidStateError' | 'DataError'): Promise<() => Promise<unknown[]>> {
  await page.evaluate((name) => {
    const shared: unknown[] = [];
    const record = async (content: unknown) => void shared.push(content);
    const sheet = async (content: unknown) => {
      // Recording comes before the rejection, so a failed share still appears in the list ahead of
      // any copy that follows it.
      await record(content);
      // The second argument sets the exception's name, by which a page can tell a cancelled share
      // from a broken one.
      throw new DOMException('', name);
    };
    Object.assign(navigator.clipboard, { writeText: record });
    // Without a failure the value is undefined, so the page finds no share function. Being
    // configurable lets a later call in the same test define it again.
    Object.defineProperty(navigator, 'share', { value: name && sheet, configurable: true });
    Object.assign(window, { shared });
  }, failure);
  // The list is read from the window when the returned function is called. A new recordSharing
  // call replaces that list, so read the old one first.
  return () => page.evaluate(() => (window as unknown as { shared: unknown[] }).shared);
}

describeInBrowser('the growth dashboard', serveDemo, ({ visit }) => {
  test('without the referral service, the invitation is complete and every failure has a readable text', async () => {
    const { page, errors } = await visit();
    await openGrowth(page, 'nneka');
    await page.getByText('The programme has not started yet').waitFor();
    // An absent service must look like a programme that has not begun, not like an error.
    expect(await page.getByRole('alert').count()).toBe(0);
    await clickButton(page, 'Create your invite link');
    await see(page, 'Could not create your growth link.');
    await clickButton(page, 'Referral help');
    // With no link to insert, the invitation text shows this placeholder instead.
    await page.getByText('[your Kelumi link]').first().waitFor();
    await clickButton(page, 'Payout details');
    await see(page, 'No payout records yet');
    expect(await page.getByText('Endpoint').count()).toBe(0);
    await clickButton(page, 'Back to overview');
    await clickButton(page, 'Back');
    await see(page, 'Growth earnings and referral links');
    expect(errors).toEqual([]);
  });

  test('a new participant gets a link, copies it and shares it', async () => {
    const { page, errors } = await visit();
    const joins: unknown[] = [];
    let isSessionChecked = false;
    await serveGrowth(page, (path, body) => {
      // push returns the new length, so the first join answers with a count of 1.
      if (path === 'join') return { count: joins.push(body) };
      // Just the first request before joining is refused. The page has to recover by asking again,
      // since no alert may be visible once the tab is open.
      if (joins.length === 0 && !isSessionChecked) {
        isSessionChecked = true;
        return 'Invalid token.';
      }
      return joins.length > 0 ? { participant: { type: 'supporter', status: 'active', createdAt: DAY }, links: [LINK] } : {};
    });
    await openGrowth(page, 'nneka');
    expect(await page.getByRole('alert').count()).toBe(0);
    await doubleTap(page, 'Create your invite link');
    await seeToast(page, 'Your growth link is ready.');
    await see(page, '0 clicks');
    // The double tap must have produced one join.
    expect(joins).toEqual([{ type: 'supporter' }]);

    const copied = await recordSharing(page);
    await clickButton(page, 'Copy link');
    await clickButton(page, 'Copied');
    await clickButton(page, 'Invite friends');
    await seeToast(page, 'Referral link copied. Share it with your friends.');
    // One entry for each of the three clicks: "Copy link", the same control now labelled "Copied",
    // and "Invite friends", which copies because there is no share sheet.
    expect(await copied()).toEqual([LINK.url, LINK.url, LINK.url]);

    const content = { title: 'Join Kelumi', text: 'Join me on Kelumi — create, discover and support African content.', url: LINK.url };
    const broken = await recordSharing(page, 'DataError');
    await clickButton(page, 'Invite friends');
    await seeToast(page, 'Referral link copied.');
    // The sheet was tried first with the full content, then the bare link was copied as a
    // fallback.
    expect(await broken()).toEqual([content, LINK.url]);
    for (const failure of ['AbortError', 'InvalidStateError'] as const) {
      const silent = await recordSharing(page, failure);
      await clickButton(page, 'Invite friends');
      await clickButton(page, 'Copied');
      // Here the link comes from the click on "Copied". Had the page also fallen back to copying
      // after these two exceptions, the list would hold the link twice.
      expect(await silent()).toEqual([content, LINK.url]);
    }
    expect(errors).toEqual([]);
  });

  test('a partner application is sent, approved and revoked, and the campaign is scheduled in local time', async () => {
    const { page, errors } = await visit();
    const requests: [path: string, body: unknown][] = [];
    const application = { status: 'pending', created_at: DAY };
    // The row mixes good values with awkward ones: a null size, an unreadable date and a profile
    // whose address is a script. The administration list has to render all of them.
    const row = {
      id: 'application/1',
      display_name: 'Nneka Eze',
      username: 'nneka',
      audience_size_band: null,
      creator_onboarding_estimate: 25,
      created_at: 'not a date',
      social_profiles_json: JSON.stringify([
        { platform: 'X', url: 'https://x.example/nneka' },
        { platform: '', url: 'javascript:alert(1)' },
      ]),
      notes: '',
    };
    const campaign = { status: 'draft', startsAt: null, endsAt: null };
    // Maps a path to the message it is refused with. An empty message is falsy, so setting one
    // lifts the refusal.
    const refusals: Record<string, string> = {};
    await serveGrowth(page, (path, body) => {
      if (refusals[path]) return refusals[path];
      // Refused requests returned above and reads have no body, so the list holds accepted writes
      // only.
      if (body) requests.push([path, body]);
      if (path === 'admin/applications') return { applications: [{ ...row, status: application.status }] };
      if (path === 'admin/campaign') Object.assign(campaign, body);
      if (body?.decision) application.status = body.decision === 'approve' ? 'approved' : 'rejected';
      // The dashboard reports an application only while the list of requests has entries, so
      // before the first accepted write there is none.
      return path === 'apply' ? application : { campaign, application: requests.length > 0 ? application : undefined, adminAccess: true };
    });
    await openGrowth(page, 'nneka');
    await clickButton(page, 'Explore Kelumi Agents');
    await clickButton(page, 'Submit application');
    await see(page, 'Add at least one public social profile or community link.');
    await clickButton(page, 'Add another profile');
    const links = page.getByPlaceholder('https://profile-or-community-link');
    await links.last().fill('not a link');
    // This attempt must send nothing: an accepted request would show up as an extra entry in the
    // comparison below.
    await clickButton(page, 'Submit application');
    await links.last().fill('https://x.example/nneka');
    await page.getByLabel('Platform').last().selectOption('X');
    await page.getByLabel('Country code').fill('gh');
    refusals.apply = 'Applications are closed.';
    await clickButton(page, 'Submit application');
    await see(page, 'Applications are closed.');
    refusals.apply = '';
    await doubleTap(page, 'Submit application');
    await seeToast(page, 'Growth Partner application submitted.');
    await see(page, 'Submitted 5 Mar 2026');
    expect(await links.last().inputValue()).toBe('https://x.example/nneka');
    // The untouched first profile row is dropped and "gh" is sent in capitals. The estimate and
    // the language were not filled in, so they are the form's own defaults.
    const apply = {
      socialProfiles: [{ platform: 'X', url: 'https://x.example/nneka', audienceSize: '' }],
      creatorOnboardingEstimate: 10,
      countryCode: 'GH',
      languageCode: 'en',
      notes: '',
    };
    // splice(0) returns the entries and empties the list, so the last comparison sees
    // administration requests alone.
    expect(requests.splice(0)).toEqual([['apply', apply]]);

    await chooseSection(page, 'Administration');
    await page.getByText('Submitted Not set').waitFor();
    // Of the two profiles, only the https one may become a link.
    expect(await page.getByRole('link', { name: /Open profile/ }).count()).toBe(1);
    await doubleTap(page, 'Approve');
    await seeToast(page, 'Growth Partner approved.');
    await clickButton(page, 'Revoke access');
    await seeToast(page, 'Application rejected.');
    await page.getByRole('button', { name: 'Revoke access' }).waitFor({ state: 'detached' });
    // The button is gone, so its row has the focus.
    await expect.poll(() => page.evaluate(() => document.activeElement?.ariaLabel)).toBe('Nneka Eze');

    await page.getByLabel('Campaign status').selectOption('Scheduled');
    await page.getByLabel('Start date and time').fill('2026-03-05T09:00');
    // Set before saving, so that the save itself succeeds and the dashboard request after it is
    // refused. Both the success toast and the expiry message must then appear.
    refusals.dashboard = 'Session expired.';
    await clickButton(page, 'Save campaign settings');
    await seeToast(page, 'Campaign settings saved.');
    await see(page, 'Your Kelumi session has expired. Sign in again, then reopen Growth Dashboard.');
    // Computed inside the page so that the browser's time zone applies, as it does to the value
    // typed into the field.
    const startsAt = await page.evaluate(() => new Date(2026, 2, 5, 9).getTime());
    // Revoking is sent as a rejection to the same address as the approval, and the slash in the id
    // must arrive encoded.
    expect(requests).toEqual([
      ['admin/applications/application%2F1', { decision: 'approve' }],
      ['admin/applications/application%2F1', { decision: 'reject' }],
      ['admin/campaign', { status: 'scheduled', startsAt, endsAt: null }],
    ]);
    expect(errors).toEqual([]);
  });
});
