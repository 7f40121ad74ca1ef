/*
 * Supplies the emoji picker with its categories, a keyword search, the recent emojis and skin
 * tones. The keywords come from a separate dynamic import, so a caller awaits loadEmojiKeywords
 * first and passes the result to findEmojis. Only the recent emojis and the preferred tone are
 * stored; withRecent and withTone just return new values, which the caller has to write or use.
 */
import { Clock, Crown, Flag, Hand, Heart, Lightbulb, PawPrint, Pizza, Plane, Smile, Volleyball } from 'lucide-react';
import type { Icon } from '#/client/kit/index.ts';
import { storedList, storedText } from '#/services/lib/index.ts';

/**
 * Splitting on any whitespace lets a long list run over several indented lines, as the smileys do.
 */
const category = (id: string, name: string, icon: Icon, emojis = '') => ({ id, name, icon, emojis: emojis.split(/\s+/) });

/**
 * An emoji may stand in several categories, as 🦁 and 🎉 do. The recents entry carries no emojis of
 * its own; they are kept in recentEmojis.
 */
export const EMOJI_CATEGORIES = [
  category('recents', 'Recents', Clock),
  category(
    'custom',
    'KELUMI VIP Custom Emojis',
    Crown,
    '👑 🦁 💎 🏆 🛡️ 🪙 🐉 🦅 🎆 💰 💵 💸 🥇 🎖️ 🏅 ⚡ 🔥 🌟 ✨ 🍾 🥂 🎉 🎊 🎇 🚀 💍 🔱 🎩 🗝️ 🥁',
  ),
  category(
    'smileys',
    'Smileys & People',
    Smile,
    `😀 😃 😄 😁 😆 😅 😂 🤣 😊 😇 🙂 🙃 😉 😌 😍 🥰 😘 😗 😙 😚 😋 😛 😝 😜 🤪 🤨 🧐 🤓 😎 🤩 🥳 😏 😒 😞 😔 😟 😕 🙁 😣 😖
    😫 😩 🥺 😢 😭 😤 😠 😡 🤬 🤯 😳 🥵 🥶 😱 😨 😰 😥 😓 🤗 🤔 🤭 🤫 🤥 😶 😐 😑 😬 🙄 😯 😮 😲 🥱 😴 🤤 😪 😵 🤐 🥴 😷 🤑`,
  ),
  category('gestures', 'Gestures', Hand, '👍 👎 👊 ✊ 🤛 🤜 👏 🙌 👐 🤲 🙏 ✌️ 🤞 🤟 🤘 👌 🤌 🤏 👈 👉 👆 👇 ☝️ ✋ 🤚 🖐️ 🖖 👋 🤙 💪 ✍️'),
  category(
    'animals',
    'Animals & Nature',
    PawPrint,
    '🐶 🐱 🐭 🐹 🐰 🦊 🐻 🐼 🐨 🐯 🦁 🐮 🐷 🐸 🐵 🐔 🐧 🐦 🦆 🦅 🦉 🦜 🦩 🐴 🐝 🦋 🐢 🐍 🦎 🐙 🐠 🐬 🐊 🐆 🦓 🦍 🐘 🦛 🦒 🐐',
  ),
  category(
    'food',
    'Food & Drink',
    Pizza,
    '🍏 🍎 🍐 🍊 🍋 🍌 🍉 🍇 🍓 🫐 🍈 🍒 🍑 🥭 🍍 🥥 🥝 🍅 🍆 🥑 🥦 🥬 🥒 🌶️ 🫑 🌽 🥕 🫒 🧄 🧅 🥔 🍠 🥜 🥐 🥯 🍞 🥖 🥨 🫓 🥞',
  ),
  category('activity', 'Activity', Volleyball, '⚽ 🏀 🏈 ⚾ 🥎 🎾 🏐 🏉 🥏 🎱 🏓 🏸 🏒 🏑 🏏 🥅 ⛳ 🏹 🥊 🥋'),
  category('travel', 'Travel & Places', Plane, '🚗 🚕 🚙 🚌 🚎 🏎️ 🚓 🚑 🚒 🚐 🚚 🚜 🛵 🏍️ 🛺 🚲 🚆 ✈️ 🚁 🛶'),
  category('objects', 'Objects & Tech', Lightbulb, '💡 🔦 🏮 🪔 🕯️ 📔 📕 📖 📗 📘 📙 📚 📓 📒 📃 📜 📄 📰 📑 🔖'),
  category('symbols', 'Hearts & Symbols', Heart, '❤️ 🧡 💛 💚 💙 💜 🖤 🤍 🤎 💔 ❣️ 💕 💞 💓 💗 💖 💘 💝 💯 💥 💫 ✨ 🎉 🎊 🎈'),
  category('flags', 'Flags', Flag, '🇳🇬 🇬🇭 🇰🇪 🇿🇦 🇸🇳 🇪🇹 🇪🇬 🇲🇦 🇨🇲 🇨🇮 🇹🇿 🇺🇬 🇷🇼 🇧🇯 🇯🇲 🇧🇷 🇬🇧 🇺🇸 🇨🇦 🇫🇷'),
];

export type EmojiKeywords = Record<string, string[]>;

// The package's type declares a module around its JSON file.
export const loadEmojiKeywords = async () => (await import('emojilib')).default as unknown as EmojiKeywords;

/** Searches all categories by the emojis' English keywords, such as "red_heart". A search can also be an emoji itself. */
export function findEmojis(search: string, keywords: EmojiKeywords): string[] {
  const query = search.trim().toLowerCase();
  // The space before the keywords and before the query ties a match to the start of a word:
  // "heart" finds "red_heart", read as " red heart", but "eart" does not. An empty query matches
  // every emoji.
  const matches = (emoji: string) => emoji.includes(query) || ` ${keywords[emoji]?.join(' ').replaceAll('_', ' ')}`.includes(` ${query}`);
  // The Set drops repeats between categories and keeps the first position. The check for an empty
  // text removes the blank entry that splitting gives for recents.
  return [...new Set(EMOJI_CATEGORIES.flatMap(({ emojis }) => emojis))].filter((emoji) => emoji && matches(emoji));
}

const MAX_RECENT = 18;

export const recentEmojis = storedList('kelumi_recent_emojis', '👑 🦁 💎 ⚡ 🔥 ❤️ 😂 👍 🙏 👏 😍 🎉 💯 😭 🥳 ✨ 😎 💰 🇳🇬'.split(' '));

/**
 * The old occurrence is removed before the cut, so picking an emoji again moves it to the front
 * without pushing another one off the end.
 */
export const withRecent = (recents: string[], emoji: string): string[] =>
  [emoji, ...recents.filter((other) => other !== emoji)].slice(0, MAX_RECENT);

/**
 * The first entry means no tone; the others are the five Unicode skin tone modifiers, from light
 * to dark.
 */
export const SKIN_TONES = ['', '\u{1F3FB}', '\u{1F3FC}', '\u{1F3FD}', '\u{1F3FE}', '\u{1F3FF}'];
export const preferredTone = storedText('kelumi_emoji_skin_tone');

/**
 * Also takes in a variation selector after the base, since the tone must follow the base directly:
 * '✌️' with '🏿' becomes '✌🏿'. Without the g flag, only the first base changes and test() keeps no
 * position between calls.
 */
const TONE_BASE = /(\p{Emoji_Modifier_Base})\uFE0F?\p{Emoji_Modifier}?/u;

export const acceptsTone = (emoji: string): boolean => TONE_BASE.test(emoji);

/** Replaces any tone that the emoji already has. An empty tone leaves it unchanged. */
export const withTone = (emoji: string, tone: string): string => (tone ? emoji.replace(TONE_BASE, `$1${tone}`) : emoji);
