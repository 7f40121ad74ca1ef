/*
 * Assembles one tall campaign picture at load time from constant pieces of SVG. The mascot gets
 * the megaphone as its held object and is mirrored by a negative x scale, so the raised hand and
 * the megaphone appear on the left, below the badges. Because of that, the megaphone is drawn in
 * the mascot's coordinates and the badges in those of the picture.
 */
import type { Posters } from './poster.ts';
import { range } from './scenes.ts';
import { CLOTHES, wumble } from './wumble.ts';

/** In the raised hand, pointing at the badges. */
const megaphone = `<g transform="translate(187 50) rotate(-52) scale(.72)">
  <path d="M-8 6h14l5 26H-4z" fill="#2b2b33"/><path d="M-34-13h14L44-42V42L-20 13h-14z" fill="#fff4df"/><path d="M-34 2h14l64 25v15L-20 13h-14z" fill="#d9b98a"/>
  <rect x="-40" y="-15" width="18" height="30" rx="7" fill="#ff0033"/><ellipse cx="44" rx="13" ry="44" fill="#ff0033"/><ellipse cx="46" rx="8" ry="34" fill="#7a0a1c"/>
</g><circle cx="192" cy="64" r="9.5" fill="#ff7a12" stroke="#d93c00" stroke-width="1.5"/>`;

/**
 * Twelve wedges, 30 degrees apart, fill the circle. The extra 15 turns the ring so that no ray
 * points straight up. At 620 long they reach past every corner from the centre at (196, 420).
 */
const rays = range(12)
  .map((index) => `<path d="M0 0L-46-620H46z" transform="rotate(${index * 30 + 15})"/>`)
  .join('');

/** Hearts, play buttons and chat bubbles that the megaphone sends out. */
const HEART = 'M0 15C-20 0-23-10-18-18-13-26-4-25 0-15 4-25 13-26 18-18 23-10 20 0 0 15z';
/**
 * `sign` has to be drawn around the origin and fit a radius of 34, since it is scaled and turned
 * with the disc. The first circle has no fill of its own, so it is black, and at 4 lower it serves
 * as a soft shadow.
 */
const badge = (x: number, y: number, size: number, turn: number, colour: string, sign: string) =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${size})"><circle cy="4" r="34" opacity=".25"/><circle r="34" fill="${colour}"/>${sign}</g>`;
/**
 * The outline reaches further above the origin than below it, so it moves down by 5 to look
 * centred on the badge.
 */
const heart = `<path d="${HEART}" fill="#fff" transform="translate(0 5)"/>`;
/**
 * The stroke in the fill colour rounds the corners and adds 2.5 on every side.
 */
const play = '<path d="M-9-15l25 15-25 15z" fill="#fff" stroke="#fff" stroke-width="5" stroke-linejoin="round"/>';
const chat =
  '<path d="M-19-13h38v24H-2l-11 9v-9h-6z" fill="#fff" stroke="#fff" stroke-width="5" stroke-linejoin="round"/><path d="M-9-1h.1M0-1h.1M9-1h.1" stroke="#5b1e7a" stroke-width="6" stroke-linecap="round"/>';

/** Wumble as the commander of a campaign. Leaves room for a reel's buttons at the right edge. */
const commander = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 450 800"><defs>
  <linearGradient id="dusk" x2=".5" y2="1"><stop stop-color="#3a1466"/><stop offset=".5" stop-color="#c92f3f"/><stop offset="1" stop-color="#ff9a2e"/></linearGradient>
  <radialGradient id="light"><stop stop-color="#ffe08a" stop-opacity=".9"/><stop offset="1" stop-color="#ffe08a" stop-opacity="0"/></radialGradient></defs>
  <rect width="450" height="800" fill="url(#dusk)"/>
  <g transform="translate(196 420)" fill="#fff" opacity=".08">${rays}</g>
  <circle cx="196" cy="420" r="300" fill="url(#light)" opacity=".75"/>
  <circle cx="196" cy="410" r="168" fill="none" stroke="#fff4df" stroke-width="16"/><circle cx="196" cy="410" r="168" fill="none" stroke="#ffb000" stroke-opacity=".5" stroke-width="3"/>
  <path d="M0 606q225-46 450 0v194H0z" fill="#2a0d2e"/><path d="M0 606q225-46 450 0" fill="none" stroke="#ffb347" stroke-opacity=".5" stroke-width="4"/>
  ${badge(66, 190, 1.15, -12, '#ff7a12', play)}${badge(190, 136, 0.95, -4, '#8b3fd1', chat)}${badge(312, 178, 1, 14, '#ff0033', heart)}
  <g transform="translate(343 297) scale(-1.42 1.42)">${wumble({ eyes: 'bright', mouth: 'smile', arms: 'wave', held: megaphone, worn: CLOTHES.beret })}</g>
</svg>`;

/**
 * The size equals the view box, so one unit is one pixel and nothing is stretched.
 */
export const PROMOTION_PICTURES: Posters = { 'kelumi_the_commander.jpeg': { svg: commander, width: 450, height: 800 } };
