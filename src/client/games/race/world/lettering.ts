/*
 * Paints the entries of TEXTS into one canvas, two cells to a row, and hands out squares whose
 * texture coordinates cut out a single cell. The canvas is drawn on the first call of lettering(),
 * while boardFor() works out the cell from the text's place in the list. Drawing and lookup
 * therefore have to agree on COLUMNS, ROWS and the order of TEXTS. The material and the squares
 * are kept in the module and shared by all callers.
 */
import { type BufferAttribute, type BufferGeometry, CanvasTexture, MeshStandardMaterial, PlaneGeometry, SRGBColorSpace } from 'three';

interface Style {
  ground: string;
  ink: string;
  /** Draws a frame in the colour of the ink. */
  isFramed?: boolean;
}

const STREET_SIGN: Style = { ground: '#065f46', ink: '#ffffff', isFramed: true };
const SLOGAN: Style = { ground: '#fef3c7', ink: '#b91c1c', isFramed: true };
const SHOP_STYLES: Style[] = [
  { ground: '#b91c1c', ink: '#fef3c7' },
  { ground: '#0f766e', ink: '#fde68a' },
  { ground: '#1e3a8a', ink: '#ffffff' },
  { ground: '#f59e0b', ink: '#27110a' },
  { ground: '#f8fafc', ink: '#be123c' },
  { ground: '#6d28d9', ink: '#fde68a' },
];

export const SLOGANS = ['E GO PASS THEM', 'CARRY GO!', 'NO KILL ME', 'OWAMBE EXPRESS'];
export const SHOP_NAMES = [
  'MAMA PUT',
  'PHONE DOCTOR',
  'SUYA SPOT',
  'AGEGE BREAD',
  'BIG BARBER',
  'RECHARGE CARD',
  'PEPPER SOUP',
  'VULCANIZER',
  'FASHION HOUSE',
  'JOLLOF PALACE',
  'AKARA HOT HOT',
  'COLD MINERALS',
];

/**
 * The place in this list decides the cell: index 3, OWAMBE EXPRESS, lies in the right column of
 * the second row. A text needs an entry here, spelt exactly alike, before a board can show it.
 * Shop names six places apart share a style.
 */
const TEXTS: [text: string, style: Style][] = [
  ...SLOGANS.map((text): [string, Style] => [text, SLOGAN]),
  ...['ABUJA STR', '4TH AVE', 'BROAD STR', 'MARINA WAY'].map((text): [string, Style] => [text, STREET_SIGN]),
  ...SHOP_NAMES.map((text, index): [string, Style] => [text, SHOP_STYLES[index % SHOP_STYLES.length] as Style]),
  ['NO SHAKING LAGOS', { ground: '#fef3c7', ink: '#0f766e' }],
  ['SANCTUARY', { ground: '#111827', ink: '#67e8f9' }],
  ['KELUMI STREET BEAT', { ground: '#ff6a00', ink: '#1f0d00' }],
  ['FUJI EXPRESS 105.5', { ground: '#0f766e', ink: '#fde68a' }],
  ['OJUELEGBA DRILL 99.1', { ground: '#18181b', ink: '#f87171' }],
];

const COLUMNS = 2;
/**
 * 25 texts give 13 rows, and the last cell stays blank.
 */
const ROWS = Math.ceil(TEXTS.length / COLUMNS);
const CELL = { width: 512, height: 72 };

function drawTexts(): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = CELL.width * COLUMNS;
  canvas.height = CELL.height * ROWS;
  const context = canvas.getContext('2d');
  if (!context) return canvas;
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  for (const [index, [text, { ground, ink, isFramed }]] of TEXTS.entries()) {
    const left = (index % COLUMNS) * CELL.width;
    const top = Math.floor(index / COLUMNS) * CELL.height;
    context.fillStyle = ground;
    context.fillRect(left, top, CELL.width, CELL.height);
    if (isFramed) {
      context.strokeStyle = ink;
      context.lineWidth = 5;
      // The line covers 4.5 to 9.5 pixels from the edge, so the frame stays within its own cell.
      context.strokeRect(left + 7, top + 7, CELL.width - 14, CELL.height - 14);
    }
    context.fillStyle = ink;
    context.font = '800 50px "Plus Jakarta Sans", sans-serif';
    // The last argument squeezes a text wider than 472 pixels, which would otherwise run towards
    // the next cell.
    context.fillText(text, left + CELL.width / 2, top + CELL.height / 2 + 3, CELL.width - 40);
  }
  return canvas;
}

let material: MeshStandardMaterial | undefined;

/** All texts share one texture, and so one material. */
export function lettering(): MeshStandardMaterial {
  if (material) return material;
  const map = new CanvasTexture(drawTexts());
  // The canvas holds sRGB colours; read as linear values they would look too pale.
  map.colorSpace = SRGBColorSpace;
  map.anisotropy = 4;
  material = new MeshStandardMaterial({ map, roughness: 0.6 });
  return material;
}

const boards = new Map<string, BufferGeometry>();

/** A unit square that faces +z and shows the text. */
export function boardFor(text: string): BufferGeometry {
  const known = boards.get(text);
  if (known) return known;
  const index = TEXTS.findIndex(([one]) => one === text);
  const left = index % COLUMNS;
  const top = Math.floor(index / COLUMNS);
  const board = new PlaneGeometry();
  const uv = board.attributes.uv as BufferAttribute;
  for (let corner = 0; corner < uv.count; corner += 1) {
    // Canvas rows count from the top but v counts from the bottom, hence the subtraction. For
    // index 3, u runs from 1/2 to 1 and v from 11/13 to 12/13.
    uv.setXY(corner, (left + uv.getX(corner)) / COLUMNS, 1 - (top + 1 - uv.getY(corner)) / ROWS);
  }
  boards.set(text, board);
  return board;
}
