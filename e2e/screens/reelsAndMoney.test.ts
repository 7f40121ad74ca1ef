/*
 * Walks through the reels and the post editor as tobi, and through the store, wallet, referral and
 * advertising screens as amara. The lists hold taps with the text expected after each, and
 * testScreens runs them in order. Bare strings such as 'Home' or 'Back' move between screens
 * without checking a text.
 */
import { testScreens } from '../testing/screenChecks.ts';
import type { Screen } from '../testing/screenWalk.ts';
import { choose, chooseFiles, gesture, pressEnter } from '../testing/taps.ts';

/**
 * The reel is paused before anything else on it is tapped, since the later entries need its
 * buttons uncovered. In the editor both a video and a picture are uploaded, and the two final
 * 'Back' taps step out of the editor again without publishing the post.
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
 * Order matters in the second half: 'Advertise on Kelumi' is the last tap inside the menu, and the
 * entries from 'Create Promotion' on continue from the advertising screen that it opens. Payment
 * entries stop at the button or terms that precede paying.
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

testScreens([
  { area: 'reels and creation', user: 'tobi', screens: REELS_AND_CREATION },
  { area: 'money', user: 'amara', screens: MONEY },
]);
