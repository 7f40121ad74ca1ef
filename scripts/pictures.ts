/*
 * Renders SVG strings to pictures, clips and screenshots with one headless browser page. Drawings
 * are loaded into the page and captured, and output that needs another format or tighter
 * compression passes through a temporary folder to ffmpeg. Animations are functions of a loop
 * position that starts at 0, sampled frame by frame under numbered names. The groups share the
 * page and the folder, so they run one after another, and the browser and folder are removed at
 * the end even if a group fails.
 */
import { execFileSync } from 'node:child_process';
import { copyFileSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { findBrowser } from './findBrowser.ts';
import { GIFS, STICKERS, WALLPAPERS } from './pictures/chatPictures.ts';
import { CRAFTS } from './pictures/crafts.ts';
import { EVENINGS } from './pictures/evenings.ts';
import { renderGameCovers } from './pictures/games.ts';
import { JOURNAL_PICTURES } from './pictures/journal.ts';
import { JOURNEYS } from './pictures/journeys.ts';
import { coin, logo } from './pictures/marks.ts';
import { EXPRESSIONS, figure, MASCOT_PICTURES, REACTIONS } from './pictures/mascotScenes.ts';
import { PEOPLE, portrait } from './pictures/people.ts';
import type { Posters } from './pictures/poster.ts';
import { PROMOTION_PICTURES } from './pictures/promotion.ts';
import { RACE_PICTURES } from './pictures/race.ts';
import { SCENES } from './pictures/scenes.ts';
import { renderScreens } from './pictures/screens.ts';

// Regenerates every picture and clip in `public/`. Needs Chromium and ffmpeg, which the app itself does not.
// Name groups as arguments (marks, mascot, demo, chat, promotion, games, race, journal) to regenerate only those.
// The group "screens" regenerates the README's screenshots. It runs only if named, and needs the demo on port 3000.

const CLIPS: Record<string, (t: number) => string> = {
  vedur_uzidu_zez_oz: SCENES.lagoon,
  zuzuzoz_aradureri_vizur: SCENES.singer,
  night_drummer: SCENES.drummer,
  market_morning: SCENES.market,
  street_football: SCENES.football,
  'demo/parade': JOURNEYS.parade,
  'demo/dancer': JOURNEYS.dancer,
  'demo/radio': CRAFTS.radio,
  'demo/danfo': JOURNEYS.danfo,
  'demo/guitar': EVENINGS.guitar,
  'demo/flag': EVENINGS.flag,
  'demo/encore': CRAFTS.kora,
  'demo/morning_run': JOURNEYS.hills,
};
/**
 * Names listed here must be keys of `CLIPS`, as the lookup compares the full name, folder
 * included; the other clips are rendered upright.
 */
const WIDE_CLIPS = ['demo/danfo'];
const STILLS = {
  ...SCENES,
  indigo: CRAFTS.indigo,
  kora: CRAFTS.kora,
  game: CRAFTS.game,
  hills: JOURNEYS.hills,
  window: JOURNEYS.window,
  suya: EVENINGS.suya,
};
const CLIP_SECONDS = 4;
const CLIP_RATE = 12;

const frames = mkdtempSync(join(tmpdir(), 'kelumi-pictures-'));
const ffmpeg = (...options: string[]) => execFileSync('ffmpeg', ['-v', 'error', '-y', ...options]);

const typeface = readFileSync('node_modules/@fontsource-variable/plus-jakarta-sans/files/plus-jakarta-sans-latin-wght-normal.woff2');
/**
 * The font travels inside the page as a data URL, because `setContent` gives a page with no folder
 * to load files from.
 */
const FONT = `@font-face{font-family:"Plus Jakarta Sans";font-weight:200 800;src:url(data:font/woff2;base64,${typeface.toString('base64')})}`;

async function render(page: Page, svg: string, path: string, width: number, height = width, quality = 82): Promise<void> {
  await page.setViewportSize({ width, height });
  await page.setContent(`<style>${FONT}body{margin:0}svg{display:block;width:${width}px;height:${height}px}</style>${svg}`);
  const jpeg = /\.jpe?g$/.test(path);
  // Playwright rejects a quality for PNG, hence `undefined`. JPEG has no alpha channel, so only
  // PNG leaves out the page's white background.
  await page.screenshot({ path, type: jpeg ? 'jpeg' : 'png', quality: jpeg ? quality : undefined, omitBackground: !jpeg });
}

async function renderFrames(page: Page, at: (t: number) => string, count: number, width: number, height: number): Promise<string> {
  // `index / count` stops short of 1, where a looping drawing is back at its start, so the clip
  // repeats without a doubled frame. With 4 frames the positions are 0, 0.25, 0.5 and 0.75.
  for (let index = 0; index < count; index += 1) {
    await render(page, at(index / count), join(frames, `${String(index).padStart(3, '0')}.png`), width, height);
  }
  return join(frames, '%03d.png');
}

async function renderGif(page: Page, at: (t: number) => string, path: string, side: number, count: number, rate: number): Promise<void> {
  const pattern = await renderFrames(page, at, count, side, side);
  // Longer clips leave their frames in the shared folder: after a 48-frame clip, a 10-frame GIF
  // overwrites only 000 to 009, and the trim keeps the rest out. The stream is split because the
  // palette must be computed from all frames before any of them can be mapped to it.
  const palette = `trim=end_frame=${count},split[a][b];[a]palettegen=max_colors=32[p];[b][p]paletteuse=dither=none`;
  ffmpeg('-framerate', String(rate), '-i', pattern, '-vf', palette, path);
}

async function renderMarks(page: Page): Promise<void> {
  writeFileSync('public/logo.svg', logo(14));
  writeFileSync('public/tip-coin.svg', coin);
  const full = logo(0);
  for (const [name, size] of Object.entries({ 'kelumi-logo': 512, 'icon-512': 512, 'icon-192': 192, 'apple-touch-icon': 180 })) {
    const large = join(frames, `${name}.png`);
    await render(page, full, large, size);
    // Encoding the PNG again with mixed prediction and the highest compression level spends more
    // time to get a smaller file; the format stays lossless.
    ffmpeg('-i', large, '-pred', 'mixed', '-compression_level', '100', `public/${name}.png`);
  }
  copyFileSync('public/kelumi-logo.png', 'public/kelumi_logo.png');
  await render(page, logo(12), 'public/favicon.png', 64);
  ffmpeg('-i', 'public/favicon.png', '-vf', 'scale=32:32', 'public/favicon.ico');
}

async function renderMascot(page: Page): Promise<void> {
  for (const [name, mood] of Object.entries(EXPRESSIONS)) {
    const full = join(frames, `${name}.png`);
    await render(page, figure(mood), full, 480);
    // A palette cuts the file to a third of its size.
    ffmpeg(
      '-i',
      full,
      '-vf',
      'split[a][b];[a]palettegen=use_alpha=1[p];[b][p]paletteuse=use_alpha=1',
      `public/wumble_expressions/${name}.png`,
    );
  }
  for (const [name, picture] of Object.entries(MASCOT_PICTURES)) {
    const isBanner = name.endsWith('mascot') && !name.startsWith('Kelumi');
    await render(page, picture, `public/${name}.jpg`, isBanner ? 640 : 480, isBanner ? 360 : 480);
    if (!isBanner) continue;
    const plain = name.toLowerCase().replaceAll(' ', '_');
    copyFileSync(`public/${name}.jpg`, `public/${plain}.jpg`);
    await render(page, picture, `public/${plain}_optimized.jpg`, 480, 270, 70);
  }
  for (const [name, at] of Object.entries(REACTIONS)) await renderGif(page, at, `public/reactions/${name}.gif`, 180, 10, 12);
}

async function renderDemoMedia(page: Page): Promise<void> {
  for (const [name, appearance] of Object.entries(PEOPLE))
    await render(page, portrait(appearance), `public/avatars/${name}.jpg`, 192, 192, 85);
  for (const [name, at] of Object.entries(STILLS)) await render(page, at(0.1), `public/demo/${name}.jpg`, 600, 800, 74);

  // Both formulas give the amplitude at second `t`. `mod(t, 0.5)` restarts the decay every half
  // second, so the beat strikes twice a second. Commas are escaped because ffmpeg would otherwise
  // take them as separators between filters.
  const beat = '0.5*sin(2*PI*55*(t+0.3*exp(-18*mod(t\\,0.5))))*exp(-7*mod(t\\,0.5))';
  // The step `floor(t*4)` modulo 5 changes four times a second and gives 0, 7, 2, 9 and 4
  // semitones above 330 Hz; step 1 sounds at 330 * 2^(7/12), about 494 Hz.
  const tune = '0.22*sin(2*PI*t*330*pow(2\\,mod(7*mod(floor(t*4)\\,5)\\,12)/12))*exp(-6*mod(t\\,0.25))';
  const sound = ['-f', 'lavfi', '-t', String(CLIP_SECONDS), '-i', `aevalsrc=${beat}+${tune}:s=32000`];
  for (const [name, at] of Object.entries(CLIPS)) {
    const isWide = WIDE_CLIPS.includes(name);
    const [width, height] = isWide ? [576, 324] : [324, 576];
    // 4 seconds at a rate of 12 make 48 frames, matching the length of the sound. No other caller
    // renders more, so no older frames are left behind these.
    const pattern = await renderFrames(page, at, CLIP_SECONDS * CLIP_RATE, width, height);
    // H.264 with `yuv420p` needs even sides, which 324 and 576 are. `+faststart` puts the index at
    // the front of the file, so playback can start before the download ends.
    const picture = ['-c:v', 'libx264', '-preset', 'veryslow', '-crf', '31', '-pix_fmt', 'yuv420p', '-movflags', '+faststart'];
    ffmpeg(
      '-framerate',
      String(CLIP_RATE),
      '-i',
      pattern,
      ...sound,
      ...picture,
      '-c:a',
      'aac',
      '-b:a',
      '32k',
      '-shortest',
      `public/${name}.mp4`,
    );
    // The still beside each clip is 1.25 times its size: 324 x 576 becomes 405 x 720.
    await render(page, at(0.1), `public/${name}.jpg`, width * 1.25, height * 1.25, 70);
  }
}

async function renderChatPictures(page: Page): Promise<void> {
  for (const [name, picture] of Object.entries(WALLPAPERS)) await render(page, picture, `public/${name}.jpeg`, 585, 1266, 66);
  for (const [name, at] of Object.entries(GIFS)) await renderGif(page, at, `public/gifs/${name}.gif`, 200, 4, 7);
  for (const [category, stickers] of Object.entries(STICKERS)) {
    for (const [index, sticker] of stickers.entries()) {
      const full = join(frames, 'sticker.png');
      await render(page, sticker, full, 300);
      ffmpeg('-i', full, '-quality', '72', `public/stickers/${category}-${index}.webp`);
    }
  }
}

/**
 * Returns a group function, so that a set of posters fits into `GROUPS` like the functions above.
 * Paths may contain folders, which are created first.
 */
const posters = (pictures: Posters) => async (page: Page) => {
  for (const [path, { svg, width, height }] of Object.entries(pictures)) {
    mkdirSync(dirname(`public/${path}`), { recursive: true });
    await render(page, svg, `public/${path}`, width, height, 74);
  }
};

async function renderReadmeStrip(page: Page): Promise<void> {
  const strip = join(frames, 'screens.png');
  await renderScreens(page, strip);
  ffmpeg('-i', strip, '-quality', '82', 'docs/screens.webp');
}

/**
 * Keys are the names accepted as arguments. Groups run in this order whatever the order of the
 * arguments, and an unknown name matches nothing and is ignored.
 */
const GROUPS = {
  marks: renderMarks,
  mascot: renderMascot,
  demo: renderDemoMedia,
  chat: renderChatPictures,
  promotion: posters(PROMOTION_PICTURES),
  games: (page: Page) => renderGameCovers(page, FONT),
  race: posters(RACE_PICTURES),
  journal: posters(JOURNAL_PICTURES),
  screens: renderReadmeStrip,
};
const wanted = process.argv.slice(2);

for (const folder of ['wumble_expressions', 'reactions', 'avatars', 'demo', 'gifs', 'stickers'])
  mkdirSync(`public/${folder}`, { recursive: true });
// With hinting, the headless shell rounds the width of each letter, and words run together.
const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--font-render-hinting=none'] });
try {
  const page = await browser.newPage();
  for (const [name, renderGroup] of Object.entries(GROUPS)) {
    if (wanted.length === 0 ? name !== 'screens' : wanted.includes(name)) await renderGroup(page);
  }
} finally {
  await browser.close();
  rmSync(frames, { recursive: true });
}
