/*
 * Walks through the app's screens area by area and checks each one on a narrow page. The screens
 * are data: nested lists of button names, patterns and gestures, most of them paired with a text
 * such as 'Most Recent'. The small builders produce the gestures, functions that act on the page
 * and carry a readable name. `AREAS` pairs each list with an account and becomes one test per
 * entry. Order matters within a list, because later entries use what earlier ones left behind,
 * such as a new account or an ended room.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { PASSWORD, WALLET_PIN } from '../scripts/demo/client.ts';
import { describeInBrowser, serveDemo } from './testing/browser.ts';
import { openHome } from './testing/home.ts';
import { findProblems, prepareChecks } from './testing/screenChecks.ts';
import { type Screen, type Tap, visitScreens } from './testing/screenWalk.ts';

/**
 * A function's `name` cannot be assigned, but it can be redefined. The function passed in is
 * itself changed and returned, so each gesture needs one of its own.
 */
const gesture = (name: string, perform: (page: Page) => Promise<unknown>): Tap => Object.defineProperty(perform, 'name', { value: name });

/**
 * The label has to match in full. `fill` replaces what the field holds, so searching a second time
 * does not add to the first search.
 */
const type = (label: string, text: string) => gesture(`type "${text}"`, (page) => page.getByLabel(label, { exact: true }).fill(text));

/** For a button that a tap would miss: right after a scroll the feed ignores taps, and some buttons are invisible until focused. */
const pressEnter = (name: string | RegExp) => gesture(String(name), (page) => page.getByRole('button', { name }).first().press('Enter'));

/**
 * The name serves twice, as the name of the gesture and as the exact name of the button to click.
 */
const chooseFiles = (button: string, ...files: string[]) =>
  gesture(button, async (page) => {
    // Both start together, because the chooser can open before the click has returned. Waiting for
    // it only afterwards could miss the event.
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      page.getByRole('button', { name: button, exact: true }).click(),
    ]);
    // The paths are relative to the directory that the tests are started from. More than one file
    // needs an input that accepts several.
    await chooser.setFiles(files.map((file) => `public/demo/${file}`));
  });

/**
 * For real select boxes, where an option is not a button that can be tapped.
 */
const choose = (label: string, option: string) => gesture(option, (page) => page.getByLabel(label).selectOption(option));

/** A button on the author's first card, wherever the ranking has put it. */
const onCardOf = (author: string, name: string | RegExp) =>
  gesture(`${name} on ${author}'s post`, (page) => {
    const card = page.getByRole('article', { name: `Post by ${author}` }).first();
    return card.getByRole('button', { name }).first().press('Enter');
  });

/** Posts by the same person are behind the results. */
const openResult = (name: RegExp) =>
  gesture(`result ${name}`, (page) => page.locator('[data-search-area]').getByRole('button', { name }).click());

/**
 * Uses the keyboard like `pressEnter`. The text must occur in one message only, since several
 * matching buttons make the press fail.
 */
const selectMessage = (text: string) =>
  gesture(`select "${text}"`, (page) =>
    page.getByRole('article').filter({ hasText: text }).getByRole('button', { name: 'Select message' }).press('Enter'),
  );

const ZAINAB = 'Zainab Bello';

/**
 * Starts signed out and creates the account 'ada' on the way. What follows the sign-up belongs to
 * that account, which is why 'Profile' first expects 'Wumble' and later 'Ada'.
 */
const GUEST: Screen[] = [
  ['Home', '@zainab'],
  [onCardOf(ZAINAB, /^View \d+ comments/), 'Most Recent'],
  ['Kelumi Rooms', 'Start a room'],
  ['Reels', 'For You'],
  ['Profile', 'Wumble'],
  ['Log in', 'Welcome back'],
  ['Forgot password?', 'Send me a code'],
  'Home',
  // The sign-up sheet has no close button, so it comes last.
  [
    'Kelumi Games',
    'Your account starts here',
    type('Username', 'ada'),
    type('Date of birth', '1999-05-04'),
    'female',
    type('Password', PASSWORD),
    type('Confirm Password', PASSWORD),
    ['Next', 'Happy'],
    ['😊 Happy', "Let's continue"],
    ["Nice! Let's continue", 'Your Name'],
    type('Your Name', 'Ada'),
    ['Continue', 'Music'],
    ['Skip', 'What brings you'],
    ['Skip', 'content'],
    ['Skip', 'giving up'],
    gesture('answer', (page) => page.getByRole('textbox').fill('On a stage')),
    ['I am never giving up on myself', '@ada'],
    'Enter Kelumi',
  ],
  // The first of a new account.
  [onCardOf(ZAINAB, /^Like,/), "let's support"],
  ['Messages', 'No messages yet'],
  ['Profile', 'Ada'],
];

/**
 * Seen as Tobi, so his own cards offer to edit and delete, while those of others offer to report.
 * The deletion goes no further than the dialog with 'Cancel', and the post stays. The wallet PIN
 * is typed on the keyboard without naming a field, so it relies on the PIN entry listening at that
 * moment.
 */
const FEED: Screen[] = [
  ['Home', '@zainab'],
  [onCardOf(ZAINAB, 'More options'), 'Not interested', ['Report', 'Hate speech']],
  [onCardOf(ZAINAB, /^Repost, /), 'Repost Options', [/^Quote/, 'Create Quote Post']],
  [onCardOf(ZAINAB, /^Open picture/), 'Post by Zainab Bello', ['Share', 'Send to']],
  [onCardOf('Amara Okafor', /^Open video/), 'Post by Amara Okafor'],
  [onCardOf('Tobi Ade', 'More options'), 'Delete post', ['Edit post', 'Save changes']],
  [onCardOf('Tobi Ade', 'More options'), 'Delete post', ['Delete post', 'Cancel']],
  [
    onCardOf(ZAINAB, /^View \d+ comments/),
    'Most Recent',
    ['More comment options', 'Copy text', ['Report comment', 'Report']],
    ['View 1 reply', 'Hide'],
    ['Repost or quote comment', 'Repost Comment', [/^Quote/, 'Quote Comment']],
    chooseFiles('Attach photo or video from gallery', 'kora.jpg'),
    [/^kora.jpg/, 'Replace'],
  ],
  [onCardOf(ZAINAB, 'Share post'), 'Share Post'],
  [
    onCardOf(ZAINAB, /^Tip Zainab/),
    'Custom amount',
    [/^Authorize Tip/, 'WALLET PIN AUTHORIZATION'],
    ['Forgot PIN?', 'IN-APP PIN RECOVERY'],
    'Back to PIN authorization',
    [gesture('the PIN', (page) => page.keyboard.type(WALLET_PIN)), 'Dispatched!'],
  ],
  ['Show more', 'Discover African Creators'],
  [/^Notifications/, 'Highlights', ['Activities', 'liked'], ['Mentions', 'caught up']],
  [type('Search', 'zainab'), 'Creator Profiles Found'],
  [
    openResult(/@zainab/),
    'Forty plates',
    ['Options', 'VIP Club', ['VIP Club', 'Maybe Later']],
    [/Followers$/, 'Followers'],
    ['VIP Store', 'Mall'],
    [type('Search', 'zainab'), 'Creator Profiles Found'],
    openResult(/@zainab/),
    ['Message', 'Sending a tip now'],
    ['Tip', 'Support the creator'],
  ],
];

/**
 * The reel is paused first, which keeps its buttons within reach for all the entries below it. The
 * upload takes a video and a picture together, so that the editor has several clips to adjust.
 */
const REELS_AND_CREATION: Screen[] = [
  [
    'Reels',
    'For You',
    // Near its end, a playing reel covers its buttons. The categories are visible only while it is paused.
    pressEnter('Pause Reel'),
    ['Reel options', 'Not interested', ['Report Reel', 'Hate speech']],
    ['View and Add Comments', 'Most Recent'],
    ['Share Reel', 'Send to'],
    ['Tip Creator', 'Custom amount'],
    ['Reaction Recorder', 'Reacting to'],
    'Close Reaction Recorder',
    [/^Original Sound/, 'Sound Analytics'],
    ['Military', 'Military'],
  ],
  'Home',
  [
    'Create',
    'New Post',
    ['Camera', 'TAP TO SNAP'],
    'Back to Gallery',
    chooseFiles('Upload', 'dancer.mp4', 'kora.jpg'),
    [/^Continue to Edit \(/, 'Preview only'],
    ['Sounds', 'Select soundtrack'],
    ['Adjust', 'Color adjustments'],
    ['Text', 'Add text overlay'],
    ['Clips', 'Adjust clips duration'],
    ['Voice', 'Voice-over controls'],
    ['Next', 'Who can view this'],
    [gesture('More options', (page) => page.getByText('More options').click()), 'Allow Comments'],
    ['Add to Series', 'Create New Series'],
    'Back',
    'Back',
  ],
];

/**
 * The picture sent from the gallery is the one that 'View photo' opens afterwards. The replays are
 * visited twice: empty at first, and again after 'End Room', when the room hosted here can be
 * listened to.
 */
const MESSAGES_AND_ROOMS: Screen[] = [
  [/^Messages/, 'Requests'],
  [/^Tobi Ade/, 'Outside Ibadan'],
  [
    'More options',
    'Clear chat',
    ['Chat theme', 'Chat bubble', [/^Chat bubble/, 'Chat bubble'], 'Back', [/^Wallpaper/, 'Default Wallpapers']],
  ],
  [/^Tobi Ade/, 'Contact Info'],
  [
    /^Open Internal Gallery/,
    'Send Media',
    chooseFiles('Add Photos', 'kora.jpg'),
    ['Edit Photo / Video', 'Edit media'],
    'Send selected media',
  ],
  ['View photo', 'Photo'],
  [/^Take Photo or Video/, 'Video Note'],
  ['Toggle Emojis', 'Stickers'],
  ['Stickers', 'Create'],
  ['GIFs', 'Trending'],
  'Close picker',
  ['Drop Locked DM Offer', 'Set Unlock Price'],
  selectMessage('I am outside'),
  ['Report message', 'Additional details'],
  'Back',
  'Home',
  [
    'Kelumi Rooms',
    'Start a room',
    ['Upcoming', 'No upcoming rooms scheduled.'],
    ['Replays', 'No recorded replays'],
    'Host',
    ['Schedule Later', 'Scheduled Time'],
    'Start Now',
    type('What do you want to talk about?', 'Who owns the night economy?'),
    ['Go Live Now', 'Mic On', ['Room Participants & Requests', 'Speakers & Hosts'], ['In-Room Chat', 'Room Discussion'], 'Minimize Room'],
  ],
  ['Expand Room', 'Mic On', 'End Room'],
  ['Kelumi Rooms', 'Start a room', 'Replays', [/Listen Replay/, 'Speakers in this Session']],
];

/**
 * 'Games Hub' leads back from the investigation, so that 'Enter Academy' can be found again.
 */
const JOURNAL_AND_GAMES: Screen[] = [
  ['Editorial', 'Ideas for people', [/He Sold His Car/, 'The discussion']],
  ['Kelumi Games', 'Kelumi 3D Arcades'],
  [/^LAUNCH/, 'Selected Hovercraft'],
  ['Resume Investigation', 'Objective'],
  'Games Hub',
  ['Enter Academy', 'Academy'],
];

/**
 * The dashboard's sections are options of a select box and need `choose`. Opening the advertising
 * page is the last step inside the menu, and the entries from 'Create Promotion' on continue from
 * there.
 */
const MONEY: Screen[] = [
  ['Store', 'Talking Drum', ['Buy Asset', 'Pay & Download']],
  ['Creator Wallet & Earnings', 'Recent Transactions', ['Fund Wallet', 'Continue to Paystack']],
  ['Growth earnings and referral links', 'Your campaign share'],
  ['Referral help', 'your Kelumi link'],
  ['Payout details', 'No payout records yet'],
  [choose('Dashboard section', 'My links'), 'My links'],
  [choose('Dashboard section', 'Earnings'), 'No commissions yet'],
  [choose('Dashboard section', 'Growth Partner'), 'Growth Partner application'],
  'Profile',
  [
    'Menu',
    'Wallet Balance',
    [
      'Kelumi Subscriptions',
      'Kelumi Benefits',
      ['Community moderation tools', 'Creator Pro · 5 of 6'],
      ['Comments', 'Comment Creator'],
      ['Custom Like', 'Claim Custom Like Identity', ['Claim Custom Like Identity', 'Confirm & Pay']],
    ],
    /^Advertise on Kelumi/,
  ],
  ['Create Promotion', 'Choose your goal'],
  ['Promote Guide', 'Welcome to Promote on Kelumi'],
  ['Customize', 'Per day'],
  ['Preview', 'Ad Preview', ['Reels', 'Sponsored'], [/^Proceed to Pay/, 'Advertising Terms & Conditions']],
  ['Change', 'Select Creative to Promote'],
  ['My Promotions', 'No promotions yet'],
  ['Advert Wallet', 'Voucher', [/^Deposit/, 'Funding Source']],
  ['AI Coach', 'Campaign Intelligence'],
  ['Milestones', 'First Promotion'],
];

/**
 * Most tabs are matched by a text that only their own content has, such as 'Twenty-one strings'
 * for the likes. Inside the editor each field is followed by 'Back', which returns to the list of
 * fields. The last entries leave the own profile for a reel by another author, which is paused
 * before its full screen button is pressed.
 */
const PROFILE: Screen[] = [
  ['Profile', 'Highlife songs'],
  ['sounds', /Original Sound/],
  ['saved', 'Three hours for this light', [pressEnter(/^Three hours for this light/), 'Post Detail']],
  ['comments', 'neighbour'],
  ['requotes', 'No requotes yet'],
  ['likes', 'Twenty-one strings'],
  ['about', 'About Amara Okafor'],
  [/Followers$/, 'Followers'],
  [/Following$/, 'Following'],
  ['View profile photo', 'Change profile photo'],
  ['Post status', 'Effects'],
  [
    'Edit profile',
    'Basic info',
    [/^Name /, 'Your display name'],
    'Back',
    [/^Bio /, 'Bio'],
    'Back',
    [/^Category /, 'Category'],
    'Back',
    [/^Contact & Security/, 'Secure Your Account', ['Phone', 'Phone Number']],
  ],
  [
    'Switch or add account',
    'Go to Accounts Center',
    [/^Create another account/, 'Username handle'],
    'Close',
    [/^Sign in to existing account/, 'Username, Email, or Phone'],
    ['Forgot password?', 'Send me a code'],
    'Close',
    'Close',
    ['Go to Accounts Center', 'KLU-'],
    'Close',
  ],
  // A reel of a series, filmed in landscape.
  'Home',
  [type('Search', 'kwame'), 'Creator Profiles Found'],
  openResult(/@kwame/),
  pressEnter(/^Went to Lagos to film the bridge/),
  [pressEnter(/^Four-Second Films/), 'Part 3'],
  pressEnter('Pause Reel'),
  [pressEnter('Full screen'), 'Full screen reel'],
];

/**
 * Kept apart because the settings go through this list twice, once in each theme.
 */
const PANELS: Screen[] = [
  ['Edit Profile', 'Save Portfolio Details'],
  ['Account & Security', 'Email Address'],
  ['Privacy', 'Private Account Profile'],
  ['Blocked Accounts', 'No blocked users listed.'],
  ['Switch Accounts', 'Add or Sign In to Account'],
  ['Wallet & Balances', 'Withdrawal Payout'],
  ['Hidden Posts & Words', 'Data Saver Mode'],
  ['Accessibility', 'Left-handed'],
  ['Saved Posts & Bookmarks', 'Saved from creator'],
  ['Report Problem & Scam', 'Submit Emergency Ticket'],
  ['Help Center & FAQs', 'Browse Categories'],
  ['Community Guidelines', 'COMMUNITY GUIDELINES'],
];

/**
 * The panels are spread into the menu and again below 'Dark Mode'. That switch is expected to lead
 * back to the same menu, recognised by 'Wallet Balance'.
 */
const SETTINGS: Screen[] = [
  'Profile',
  [
    'Menu',
    'Wallet Balance',
    ...PANELS,
    ['Terms of Service', 'TERMS OF SERVICE'],
    ['Privacy Policy', 'PRIVACY POLICY'],
    ['Copyright Policy', 'COPYRIGHT POLICY'],
    ['Open Source Licenses', 'react'],
    [/^Check for Updates/, 'Software Updates'],
    ['Creator Dashboard', 'Creator Studio'],
    ['AI Creator Coach', 'AI Creator Coach Engine'],
    ['AI Comment Assistant', 'AI Comment Style Rewriter'],
    // Once more in the light theme, which only the settings have.
    ['Dark Mode', 'Wallet Balance', ...PANELS],
    ['Share Kelumi', 'Shareable Public Link'],
  ],
];

/** Every screen that can be reached from Home, by area. */
const AREAS: { area: string; user?: string; screens: Screen[] }[] = [
  { area: 'guest', screens: GUEST },
  { area: 'feed', user: 'tobi', screens: FEED },
  { area: 'reels and creation', user: 'tobi', screens: REELS_AND_CREATION },
  { area: 'messages and rooms', user: 'amara', screens: MESSAGES_AND_ROOMS },
  { area: 'journal and games', user: 'amara', screens: JOURNAL_AND_GAMES },
  { area: 'money', user: 'amara', screens: MONEY },
  { area: 'profile', user: 'amara', screens: PROFILE },
  { area: 'settings', user: 'amara', screens: SETTINGS },
];

/** Only catches a hang. On a busy machine the 3D games alone can take minutes. */
const TIMEOUT_MS = 300_000;

// One server setup serves all areas, and each area opens its own page through `visit`.
describeInBrowser('every screen', serveDemo, ({ visit }) => {
  // `$area` is filled in from each entry, so a failure names its area in the test's title.
  test.each(AREAS)(
    '$area: accessible, not too wide, without internal texts and errors',
    async ({ user, screens }) => {
      // Opens an API path rather than the app, so that the page size and the checks are in place
      // before `openHome` loads the first screen.
      const { page, errors, logged } = await visit('/api/health');
      // A width of 360 is that of a small phone, where content that is too wide shows first.
      await page.setViewportSize({ width: 360, height: 800 });
      await prepareChecks(page);
      await openHome(page, user);
      await visitScreens(page, screens, async (name) => {
        // There is no payment provider here.
        const failed = logged.splice(0).filter((line) => !line.includes('/api/wallet/fund/reconcile'));
        // `expect.soft` notes a failure and lets the walk go on, so one run reports the problems
        // of all screens it reaches. `splice(0)` empties the shared arrays in place. An error is
        // thus blamed on the screen where it came up and not again on every later one, while new
        // errors still land in the same arrays.
        expect.soft([...(await findProblems(page)), ...errors.splice(0), ...failed], name).toEqual([]);
      });
    },
    TIMEOUT_MS,
  );
});
