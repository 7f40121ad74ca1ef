/*
 * Walks through the app twice: once signed out, up to and including the creation of an account,
 * and once as the member tobi in the feed. Both walks are lists of taps and expected texts that
 * testScreens runs in order, so an entry can rely on what an earlier one left behind. Steps that a
 * plain tap cannot express, such as typing, choosing files or picking one author's card, come from
 * the helpers in taps.ts.
 */
import { PASSWORD, WALLET_PIN } from '../../scripts/demo/client.ts';
import { testScreens } from '../testing/screenChecks.ts';
import type { Screen } from '../testing/screenWalk.ts';
import { chooseFiles, gesture, onCardOf, openResult, type } from '../testing/taps.ts';

const ZAINAB = 'Zainab Bello';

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
 * Runs as tobi, so the menu on a card by Tobi Ade offers editing and deleting, while the one on
 * Zainab's card offers 'Not interested' and 'Report'. The delete entry ends at the confirmation,
 * recognised by its 'Cancel', and does not confirm, so the post is not removed by this walk.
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

testScreens([
  { area: 'guest', screens: GUEST },
  { area: 'feed', user: 'tobi', screens: FEED },
]);
