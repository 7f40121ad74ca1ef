// What the picker shows without the GIF service. The files are drawn by scripts/pictures/chatPictures.ts.
import { textFilter } from '#/services/lib/index.ts';

/**
 * Both sources of the picker share this shape: the built-in lists below and searchPictures, which
 * turns the service's items into it.
 */
export interface Picture {
  id: string;
  title: string;
  url: string;
}

/**
 * Builds its four entries for whatever category it is given, without looking for the files:
 * 'coffee' gives local-coffee-0 to local-coffee-3 and /stickers/coffee-0.webp to
 * /stickers/coffee-3.webp. A new category therefore needs four drawn files.
 */
export const builtInStickers = (category: string): Picture[] =>
  [0, 1, 2, 3].map((index) => ({ id: `local-${category}-${index}`, title: 'Sticker', url: `/stickers/${category}-${index}.webp` }));

/**
 * The chip and the catalogue rows share this constant because builtInGifs compares them with ===;
 * a copy that differed by one character would leave the chip empty.
 */
const NAIJA = '🇳🇬 Naija Vibes';

// biome-ignore format: one line per row of chips
export const GIF_CHIPS = [
  'All', NAIJA, 'Trending', 'Reactions', 'Nollywood', 'Afrobeats', 'Memes', 'Dance', 'Pets', 'Shock',
  'Love', 'Happy', 'Sad', 'Funny', 'Thank You', 'Celebration', 'Greetings', 'Sports', 'Food', 'Work',
];

/**
 * Each row is id, category, title and clip name. Row order matters: when rows share a clip, the
 * earlier one supplies the id and title. A chip without rows, such as 'Happy', gives an empty
 * list.
 */
const CATALOGUE = (
  [
    ['ng1', NAIJA, 'How far?', 'how-far'],
    ['ng2', NAIJA, 'No wahala', 'no-wahala'],
    ['ng3', NAIJA, 'Oya, let us go', 'oya'],
    ['ng4', 'Afrobeats', 'Gbedu on repeat', 'gbedu'],
    ['ng5', 'Afrobeats', 'E choke!', 'e-choke'],
    ['ng6', 'Afrobeats', 'Legwork', 'legwork'],
    ['ng7', 'Afrobeats', 'Oya, turn it up', 'oya'],
    ['ng8', 'Afrobeats', 'Odogwu on stage', 'odogwu'],
    ['ng9', 'Nollywood', 'Chai! Plot twist', 'chai'],
    ['ng10', 'Nollywood', 'Abeg, not today', 'abeg'],
    ['ng11', 'Nollywood', 'Odogwu has arrived', 'odogwu'],
    ['ng12', 'Dance', 'Legwork champion', 'legwork'],
    ['g1', 'Trending', 'LOL', 'lol'],
    ['g2', 'Trending', 'Yes!', 'yes'],
    ['g3', 'Trending', 'No wahala at all', 'no-wahala'],
    ['g4', 'Trending', 'Thank you', 'thanks'],
    ['g5', 'Shock', 'Wow', 'wow'],
    ['g6', 'Shock', 'Chai!', 'chai'],
    ['g7', 'Shock', 'E choke, mind blown', 'e-choke'],
    ['g8', 'Reactions', 'Hmm, side eye', 'hmm'],
    ['g9', 'Reactions', 'Yes, agreed', 'yes'],
    ['g10', 'Reactions', 'Thanks a lot', 'thanks'],
    ['g11', 'Reactions', 'Abeg, please', 'abeg'],
    ['g12', 'Reactions', 'Laughing out loud', 'lol'],
    ['g13', 'Pets', 'Cat says meow', 'cat'],
    ['g14', 'Pets', 'Happy dog', 'dog'],
    ['g15', 'Dance', 'Dancing to the gbedu', 'gbedu'],
    ['g16', 'Memes', 'Hmm, thinking', 'hmm'],
    ['g17', 'Memes', 'Wow, just wow', 'wow'],
    ['g18', 'Memes', 'The cat is judging you', 'cat'],
    ['g19', 'Memes', 'How far, my person', 'how-far'],
    ['g20', 'Love', 'Love you', 'love'],
  ] as const
).map(([id, category, title, clip]) => ({ id, category, title, url: `/gifs/${clip}.gif` }));

/** Several records share a clip; each clip is listed once. */
export function builtInGifs(chip: string, search: string): Picture[] {
  const matches = textFilter(search);
  // Duplicates go last, after the chip and the text have narrowed the rows. 'oya' belongs to ng3
  // and ng7: were it reduced to ng3 first, the Afrobeats chip would lose ng7 and show four clips,
  // not five.
  return CATALOGUE.filter(({ category }) => chip === 'All' || category === chip)
    .filter(({ title, category }) => matches(title, category))
    .filter(({ url }, index, all) => all.findIndex((other) => other.url === url) === index);
}
