// Invented figures for the studio's overview. Rises and shares are percentages.

export const ENGAGEMENT = { total: '248.6K', rise: '12.48' };

/** Bar heights by month. */
export const MONTHS = { Jan: 42, Feb: 51, Mar: 47, Apr: 60, May: 55, Jun: 68, Jul: 62, Aug: 74, Sept: 70, Oct: 81, Nov: 77, Dec: 90 };

/**
 * These figures are display text and cannot be calculated with, unlike the numeric totals and
 * counts in AUDIENCE and FORMATS.
 */
export const SUMMARY = [
  { name: 'Followers', figure: '126K', rise: '8.21' },
  { name: 'Total Reach', figure: '892K', rise: '15.64' },
  { name: 'Growth', figure: '9.6K', rise: '4.37' },
  { name: 'Post Published', figure: '23', rise: '9.52' },
];

export const TOP_POSTS = [
  { id: 'p1', picture: '/demo/window.jpg', views: '84.2K', title: 'Lighting a city window in 3D' },
  { id: 'p2', picture: '/demo/indigo.jpg', views: '61.7K', title: 'The indigo lookbook' },
  { id: 'p3', picture: '/demo/hills.jpg', views: '48.9K', title: 'Three days in the hills' },
  { id: 'p4', picture: '/demo/game.jpg', views: '35.3K', title: 'My first game-engine level' },
];

/**
 * The total is a number because COUNTRIES derives its viewers from it.
 */
export const AUDIENCE = { total: 184_500, rise: '14.2', femaleShare: 58 };

/**
 * The shares add up to 100 and the counts to 248,600, which matches the 248.6K in ENGAGEMENT.
 * Reels, for example, are 58% of 248,600, or 144,188. Change a count, its share and that total
 * together.
 */
export const FORMATS = [
  { name: 'Reels', detail: 'Vertical video scrolls & audio remix', count: 144_188, rise: '21.6', share: 58, tag: 'Highest 🔥' },
  { name: 'Feed Posts', detail: 'Photos, carousels & longform updates', count: 67_122, rise: '9.3', share: 27 },
  { name: 'Short Videos', detail: 'Horizontal tutorials & live clips', count: 37_290, rise: '5.8', share: 15 },
];

/**
 * The shares add up to 100, so the viewers add up to AUDIENCE.total. Nigeria gets 184,500 * 46 /
 * 100 = 84,870.
 */
export const COUNTRIES = [
  { name: 'Nigeria', flag: '🇳🇬', share: 46 },
  { name: 'Ghana', flag: '🇬🇭', share: 21 },
  { name: 'Kenya', flag: '🇰🇪', share: 15 },
  { name: 'South Africa', flag: '🇿🇦', share: 11 },
  { name: 'Egypt', flag: '🇪🇬', share: 7 },
].map((country) => ({ ...country, viewers: (AUDIENCE.total * country.share) / 100 }));
