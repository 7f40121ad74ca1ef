/*
 * Holds the fixed choices of the onboarding and two helpers built on stored or selected values.
 * The option strings double as keys of the emoji table, which celebrationEmojis uses to turn a
 * user's answers into the celebration's set. hasFreshProviderOnboarding reads the sign-up mark,
 * which lets open in flow.ts skip the entry form while a session is loading.
 */
import { signUpMark } from '#/services/auth/providerRedirect.ts';

export const WUMBLE_PICTURES = {
  welcome: '/wumble_expressions/hello.png',
  emailMascot: '/wumble_expressions/letter.png',
  happy: '/wumble_expressions/happy.png',
  sad: '/wumble_expressions/sad.png',
  corny: '/wumble_expressions/corny.png',
  saucy: '/wumble_expressions/saucy.png',
  mischievous: '/wumble_expressions/mischievous.png',
} as const;

export type WumblePicture = keyof typeof WUMBLE_PICTURES;

// The server stores these strings verbatim and matches users by them, so do not reword them.
export const INTEREST_OPTIONS = [
  'Music',
  'Gaming',
  'Sports',
  'Science',
  'Technology',
  'Comedy',
  'Art',
  'Education',
  'Business',
  'Military',
  'News',
  'Movies',
  'Writing',
  'Money & entrepreneurship',
  'Something else',
];

/**
 * These answers do not affect the celebration, since submit passes just the two interest lists to
 * celebrationEmojis.
 */
export const FUTURE_DIRECTION_OPTIONS = [
  'Just here to enjoy Kelumi',
  'I want to become a creator',
  'I want to earn from my content',
  'I want to build something',
  "I'm still figuring it out",
  'A little bit of everything',
];

export const CREATOR_INTEREST_OPTIONS = [
  'Short videos & Skits',
  'Science & Technology',
  'Military & Tactical History',
  'Comedy & Entertainment',
  'Beats, Music & Audio',
  'Education & Tutorials',
  'Visual Art & Design',
  'Business & Entrepreneurship',
  'Something else',
];

/**
 * Exactly one space must separate the emojis in these strings, because celebrationEmojis splits on
 * it.
 */
const MEDALS = '🎖️ 🏅 🥇 🛡️ ⭐';
const BUSINESS = '💵 💰 💸 🪙 📈';
const MUSIC = '🎵 🎶 🎸 🎧 🎹';
const COMEDY = '😂 🤣 🎭 ✨ 🍿';
const ART = '🎨 🖌️ 🌈 🖼️ ✨';
const EDUCATION = '📚 🎓 ✏️ 📖 💡';
const PARTY = '🎉 ✨ 🌟 🎊 🔥';

/** The celebration's emojis for each interest. */
const INTEREST_EMOJIS: Record<string, string> = {
  Military: MEDALS,
  'Military & Tactical History': MEDALS,
  Business: BUSINESS,
  'Business & Entrepreneurship': BUSINESS,
  'Money & entrepreneurship': '💵 💰 💸 🪙 🤑',
  Sports: '⚽ 🏀 🏈 🏆 🎾',
  Music: MUSIC,
  'Beats, Music & Audio': MUSIC,
  Gaming: '🎮 🕹️ 👾 🏆 ⚡',
  Science: '🔬 ⚛️ 🚀 🧪 ✨',
  'Science & Technology': '🔬 ⚛️ 🚀 💻 ⚡',
  Technology: '💻 🤖 ⚡ 📱 💡',
  Comedy: COMEDY,
  'Comedy & Entertainment': COMEDY,
  'Short videos & Skits': '🎬 🍿 😂 ✨ 🎥',
  Art: ART,
  'Visual Art & Design': ART,
  Education: EDUCATION,
  'Education & Tutorials': EDUCATION,
  News: '📰 📢 📡 🗞️ 🌐',
  Movies: '🍿 🎬 🎥 ⭐ 🎟️',
  Writing: '✍️ 📜 ✒️ 📝 📖',
  'Something else': PARTY,
};

/** The emojis of all selected interests without duplicates, or a default set when none is selected. */
export function celebrationEmojis(interests: string[], creatorInterests: string[]): string[] {
  // An option without an entry in the table adds nothing, so a new option needs one to show up in
  // the celebration.
  const chosen = [...interests, ...creatorInterests].flatMap((option) => INTEREST_EMOJIS[option]?.split(' ') ?? []);
  // A Set keeps first-seen order, so the emojis of general interests come before those of creator
  // interests.
  return chosen.length > 0 ? [...new Set(chosen)] : PARTY.split(' ');
}

const MAX_SIGN_UP_AGE_MS = 600_000;

/** Whether a provider sign-up started on this device in the last ten minutes. Removes an older timestamp. */
export function hasFreshProviderOnboarding(): boolean {
  const mark = signUpMark.read();
  if (!mark) return false;
  // "soon" becomes NaN and fails. The finite check also refuses "Infinity", whose age of minus
  // infinity would pass the limit. A mark slightly ahead of the clock has a negative age and
  // counts as fresh.
  const isFresh = Number.isFinite(Number(mark)) && Date.now() - Number(mark) <= MAX_SIGN_UP_AGE_MS;
  if (!isFresh) signUpMark.remove();
  return isFresh;
}
