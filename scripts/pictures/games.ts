import { mkdirSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { build, type Rolldown } from 'vite';

/** By file name in `public/games`. `covers/` builds the scenes. */
const COVERS = {
  'hover-minibus': [480, 640],
  'street-hawkers': [480, 640],
  accusation: [960, 480],
  cadet: [960, 480],
  // The accusation game's characters.
  barista: [168, 168],
  strategist: [168, 168],
  counsel: [168, 168],
  associate: [168, 168],
} as const;

export type Cover = keyof typeof COVERS;

/** The games' covers are 3D scenes made of the games' own models, so they are rendered in the browser. */
export async function renderGameCovers(page: Page, font: string): Promise<void> {
  const lib = { entry: 'scripts/pictures/covers/draw.ts', name: 'covers', formats: ['iife' as const] };
  const bundles = (await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    build: { write: false, lib },
  })) as Rolldown.RolldownOutput[];
  const script = bundles[0]?.output[0].code;
  mkdirSync('public/games', { recursive: true });
  for (const [name, [width, height]] of Object.entries(COVERS)) {
    await page.setViewportSize({ width, height });
    await page.setContent(`<style>${font}body{margin:0}canvas{display:block}</style>`);
    // A canvas does not wait for its typeface.
    await page.evaluate(() => document.fonts.load('800 80px "Plus Jakarta Sans"'));
    await page.addScriptTag({ content: script });
    await page.evaluate(`covers.draw('${name}', ${width}, ${height})`);
    await page.screenshot({ path: `public/games/${name}.jpg`, type: 'jpeg', quality: 80 });
  }
}
