/** Portraits of made-up people for demo accounts, in a 40 x 40 view box. */

const INK = '#140a10';

/**
 * All shapes are drawn to fit the face that `portrait` centres at (20, 17). Most leave the face
 * open and can lie on top of it. `afro`, `scarf` and `veil` are solid shapes that would hide the
 * eyes, so a new style of that kind must also be added to the list in `portrait`.
 */
const HAIR = {
  crop: `<path d="M11 17C9 6 15 4 20 4s11 2 9 13c0 0 2-7-9-8-8 1-9 8-9 8z" fill="${INK}"/>`,
  afro: `<circle cx="20" cy="12.5" r="12.5" fill="${INK}"/>`,
  bun: `<circle cx="20" cy="4.5" r="5" fill="${INK}"/><path d="M10.5 18C9 6 15 5 20 5s11 1 9.5 13c-1-5-4-8-9.5-8s-8.5 3-9.5 8z" fill="${INK}"/>`,
  braids: `<path d="M10 30C7 8 13 4 20 4s13 4 10 26l-3 1c1-8 0-14-1-17-3-3-9-3-12 0-1 3-2 9-1 17z" fill="${INK}"/><path d="M9.5 24h2.500M9.3 27h2.500M28 24h2.500M28.2 27h2.5" stroke="#ffb700" stroke-width="1.2"/>`,
  wrap: `<path d="M9 15C7 2 17-1 24 2c8 0 8 8 7 13-3-4-8-5-11-5s-8 1-11 5z" fill="#ffb700"/><path d="M12 10c5-6 12-7 18-3M15 5c4-2 9-2 13 1" stroke="#d93c00" stroke-width="1.4" fill="none"/>`,
  scarf: '<path d="M20 3C9 3 8 13 8.5 19c.5 8 4 12 6 14h11c2-2 5.5-6 6-14C32 13 31 3 20 3z" fill="#0f766e"/>',
  cap: `<path d="M10.8 12.5C10.8 5 15 2.5 20 2.5s9.2 2.5 9.2 10z" fill="#ff0033"/><path d="M10 14.500c8-2.5 18-2 24 1-1 1.5-16 1-24-1z" fill="#b00024"/>`,
  puffs: `<circle cx="10.500" cy="8" r="5.500" fill="${INK}"/><circle cx="29.500" cy="8" r="5.500" fill="${INK}"/><path d="M10.800 16C10.500 7 15 5.500 20 5.500s9.500 1.500 9.200 10.500c-2-4-5-6-9.200-6s-7.200 2-9.200 6z" fill="${INK}"/>`,
  flat: `<path d="M10.700 16L10 3.500Q20 0 30 3.500L29.300 16c-.5-4-2-5.500-3.300-6H14c-1.300.5-2.800 2-3.300 6z" fill="${INK}"/>`,
  veil: '<path d="M20 3C9 3 8 13 8.500 19c.5 8 4 12 6 14h11c2-2 5.500-6 6-14C32 13 31 3 20 3z" fill="#312e81"/><path d="M11 9q9-7 18 0" stroke="#c7d2fe" stroke-width="1.200" fill="none"/>',
  none: '',
};

/**
 * Glasses and rings go on last, but the beard covers the area of the mouth, so `portrait` treats
 * it separately and paints it before the mouth.
 */
const EXTRAS = {
  glasses:
    '<g fill="none" stroke="#fff" stroke-width="1.1"><circle cx="16.4" cy="17" r="2.9"/><circle cx="23.6" cy="17" r="2.9"/><path d="M19.3 17h1.4"/></g>',
  beard: `<path d="M12.2 18c0 9 4 10.5 7.8 10.500s7.8-1.5 7.8-10.500c-1 3-3 3.5-7.8 3.500S13.2 21 12.2 18z" fill="${INK}"/>`,
  rings: '<circle cx="11.3" cy="21.5" r="1.4" fill="#ffcf4a"/><circle cx="28.7" cy="21.5" r="1.4" fill="#ffcf4a"/>',
  none: '',
};

/**
 * `hair` and `extra` take their allowed values from the keys of the two tables above, so a new
 * entry there can be used at once and a misspelt one fails type checking.
 */
interface Appearance {
  /**
   * Gradient colours, from the top left corner to the bottom right.
   */
  background: [string, string];
  skin: string;
  shirt: string;
  hair: keyof typeof HAIR;
  extra?: keyof typeof EXTRAS;
}

/**
 * Keys are plain strings to the compiler, so a name that is not in the table yields undefined at
 * run time, and `portrait` throws when it takes that apart.
 */
export const PEOPLE: Record<string, Appearance> = {
  amara: { background: ['#ffae00', '#ff5a00'], skin: '#7d4630', shirt: '#fff4df', hair: 'bun', extra: 'rings' },
  tobi: { background: ['#8b5cf6', '#5b21b6'], skin: '#6b3a26', shirt: '#ffd23f', hair: 'afro', extra: 'glasses' },
  zainab: { background: ['#fbbf6b', '#d97706'], skin: '#9a5b3c', shirt: '#0b5750', hair: 'scarf' },
  kwame: { background: ['#ff4d6d', '#b00035'], skin: '#5b3020', shirt: '#18181b', hair: 'crop', extra: 'beard' },
  nneka: { background: ['#3b82f6', '#1e3a8a'], skin: '#7d4630', shirt: '#d93c00', hair: 'wrap', extra: 'rings' },
  sipho: { background: ['#a3e635', '#3f7d20'], skin: '#6b3a26', shirt: '#fff', hair: 'cap' },
  lindiwe: { background: ['#f472b6', '#be185d'], skin: '#8a4f35', shirt: '#2a1a5e', hair: 'braids' },
  yaw: { background: ['#22d3ee', '#0e7490'], skin: '#5b3020', shirt: '#ff8a1f', hair: 'none', extra: 'beard' },
  wanjiru: { background: ['#fde047', '#ea580c'], skin: '#6b3a26', shirt: '#be123c', hair: 'puffs' },
  fatou: { background: ['#34d399', '#065f46'], skin: '#4d2818', shirt: '#ffae00', hair: 'wrap', extra: 'rings' },
  halima: { background: ['#a5b4fc', '#4338ca'], skin: '#8a4f35', shirt: '#1e1b4b', hair: 'veil' },
  chidi: { background: ['#fb923c', '#7c2d12'], skin: '#7d4630', shirt: '#0e7490', hair: 'flat', extra: 'glasses' },
};

/**
 * Layers the portrait from back to front: background, hair that belongs behind, shirt, neck and
 * its shadow, face, beard, eyes, brows, mouth, other hair, other extras. For `tobi` the afro goes
 * in before the shirt and the glasses come last; for `kwame` the beard lies under the mouth and
 * the cropped hair on top.
 */
export function portrait({ background, skin, shirt, hair, extra = 'none' }: Appearance): string {
  const behind = ['afro', 'scarf', 'veil'].includes(hair);
  // The figure is moved down by 1.5 while the background stays. This brings the top of the bun
  // from -0.5 to 1, inside the view box, and the shirt, which ends at 42, still runs past the
  // bottom edge.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40"><defs><linearGradient id="ground" x2="1" y2="1"><stop stop-color="${background[0]}"/><stop offset="1" stop-color="${background[1]}"/></linearGradient></defs>
  <rect width="40" height="40" fill="url(#ground)"/><g transform="translate(0 1.5)">${behind ? HAIR[hair] : ''}
  <path d="M4 42c1-11 8-14 16-14s15 3 16 14z" fill="${shirt}"/><path d="M16.5 23h7v5q-3.5 4-7 0z" fill="${skin}"/><path d="M16.5 25.500q3.5 3 7 0v1.500q-3.5 3-7 0z" fill="#000" opacity=".18"/>
  <ellipse cx="20" cy="17" rx="8.4" ry="9.6" fill="${skin}"/>${extra === 'beard' ? EXTRAS.beard : ''}
  <circle cx="16.6" cy="17" r="1.2" fill="${INK}"/><circle cx="23.4" cy="17" r="1.2" fill="${INK}"/>
  <path d="M14.7 13.800q1.9-1.2 3.8 0M21.5 13.800q1.9-1.2 3.8 0" fill="none" stroke="${INK}" stroke-width="1" stroke-linecap="round"/>
  <path d="M16.3 21q3.7 4.2 7.4 0-3.7 1.2-7.4 0z" fill="#fff"/>${behind ? '' : HAIR[hair]}${extra === 'beard' ? '' : EXTRAS[extra]}</g></svg>`;
}
