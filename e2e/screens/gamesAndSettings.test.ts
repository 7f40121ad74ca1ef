/*
 * Walks through the journal, the games and the settings as user amara, using nested lists that
 * testScreens runs. An entry names what to tap and then a text to expect, and entries nested
 * inside it go on from the screen it opened. A bare string is a tap with no expected text of its
 * own.
 */
import { LIGHT_THEME, testScreens } from '../testing/screenChecks.ts';
import type { Screen } from '../testing/screenWalk.ts';

const JOURNAL_AND_GAMES: Screen[] = [
  ['Editorial', 'Ideas for people', [/He Sold His Car/, 'The discussion']],
  ['Kelumi Games', 'Kelumi 3D Arcades'],
  [/^LAUNCH/, 'Selected Hovercraft'],
  ['Resume Investigation', 'Objective'],
  'Games Hub',
  ['Enter Academy', 'Academy'],
];

/**
 * Spread into SETTINGS twice, directly and below LIGHT_THEME, so an entry added here is visited in
 * both themes and has to be reachable from the settings menu in each.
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
 * The bare 'Profile' tap comes first because the Menu button is looked for on that screen.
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
    [LIGHT_THEME, 'Wallet Balance', ...PANELS],
    ['Share Kelumi', 'Shareable Public Link'],
  ],
];

testScreens([
  { area: 'journal and games', user: 'amara', screens: JOURNAL_AND_GAMES },
  { area: 'settings', user: 'amara', screens: SETTINGS },
]);
