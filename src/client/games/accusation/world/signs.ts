/*
 * Draws each sign as a row of one tall canvas, then cuts a plane for it and points the plane's
 * texture coordinates at that row. The planes are merged into a single mesh with a single
 * material. Row order links the two steps, so the same index must serve both painting and mapping.
 */
import { CanvasTexture, Mesh, MeshBasicMaterial, PlaneGeometry, SRGBColorSpace } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

export interface Sign {
  text: string;
  board: string;
  ink: string;
  width: number;
  height: number;
  /** Its centre. */
  x: number;
  y: number;
  z: number;
  /** Leans back, to face a camera that looks down. */
  tilt?: number;
  turn?: number;
}

const ROW = 128;
const LONGEST = 1024;

function paint(pen: CanvasRenderingContext2D, { text, board, ink }: Sign, top: number, width: number): void {
  pen.fillStyle = board;
  pen.fillRect(0, top, width, ROW);
  pen.strokeStyle = ink;
  pen.lineWidth = 5;
  pen.strokeRect(9, top + 9, width - 18, ROW - 18);
  pen.fillStyle = ink;
  pen.font = '800 80px "Plus Jakarta Sans", sans-serif';
  // Measures at 80 pixels, then shrinks long text to fit within the border. With 432 pixels free,
  // text that measures 500 comes out at about 69. Short text stays at 80.
  const size = Math.min(80, (80 * (width - 56)) / pen.measureText(text).width);
  pen.font = `800 ${size}px "Plus Jakarta Sans", sans-serif`;
  pen.fillText(text, width / 2, top + ROW / 2 + 4);
}

/** Paints all signs on one texture, so that they cost one draw call. */
export function buildSigns(signs: readonly Sign[]): Mesh {
  const canvas = document.createElement('canvas');
  canvas.width = LONGEST;
  canvas.height = ROW * signs.length;
  const pen = canvas.getContext('2d') as CanvasRenderingContext2D;
  // Set after the canvas has its size, since resizing resets the pen.
  pen.textAlign = 'center';
  pen.textBaseline = 'middle';
  const boards = signs.map((sign, row) => {
    // Keeps the board's proportions up to eight times as wide as high.
    const width = Math.min(LONGEST, (ROW * sign.width) / sign.height);
    paint(pen, sign, row * ROW, width);
    const geometry = new PlaneGeometry(sign.width, sign.height);
    const corners = geometry.getAttribute('uv');
    for (let corner = 0; corner < corners.count; corner += 1) {
      // Texture height counts from the bottom while rows count from the top. With six signs, row 0
      // covers 5/6 to 1.
      corners.setXY(corner, (corners.getX(corner) * width) / LONGEST, 1 - (row + 1 - corners.getY(corner)) / signs.length);
    }
    // Turned about its own centre first, then moved into place.
    return geometry
      .rotateX(-(sign.tilt ?? 0))
      .rotateY(sign.turn ?? 0)
      .translate(sign.x, sign.y, sign.z);
  });
  // Painted once, with whichever font is available at that moment.
  const map = new CanvasTexture(canvas);
  map.colorSpace = SRGBColorSpace;
  map.anisotropy = 4;
  return new Mesh(mergeGeometries(boards), new MeshBasicMaterial({ map }));
}
