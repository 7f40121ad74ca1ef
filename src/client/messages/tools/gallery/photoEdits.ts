/*
 * Draws a rotation, a text and an emoji into a photo and returns the result as a new JPEG file.
 * `useEditedPhoto` starts a drawing whenever the edits change and tells its caller whether the
 * file it hands out matches the latest ones. The drawing itself goes in layers: the scaled and
 * turned photo first, then the emoji, then the text in its pill, so the text lies on top. An
 * unedited photo skips all this and is returned as it is.
 */
import { useEffect, useState } from 'react';
import { notify } from '#/services/lib/index.ts';

/** What the editor adds to a photo. */
export interface PhotoEdits {
  /** Degrees, in quarter turns. */
  rotation: number;
  text: string;
  emoji: string;
}

const MAX_SIDE = 2048;
/** The app's own fonts, because other ones have some emoji as outlines. */
const fontOf = (size: number): string => `800 ${size}px ${getComputedStyle(document.body).fontFamily}`;

/**
 * Fills lines greedily, measuring with the font set on `pen`, so the font must be set before the
 * call. A single word wider than `width` still gets a line of its own.
 */
function wrap(pen: CanvasRenderingContext2D, text: string, width: number): string[] {
  const lines: string[] = [];
  for (const word of text.trim().split(/\s+/)) {
    const longer = `${lines.at(-1) ?? ''} ${word}`.trim();
    if (lines.length > 0 && pen.measureText(longer).width <= width) lines[lines.length - 1] = longer;
    else lines.push(word);
  }
  return lines;
}

/** Writes the text into a dark pill, a third of the way down. */
function drawText(pen: CanvasRenderingContext2D, text: string): void {
  const { width, height } = pen.canvas;
  // Every measure of the pill is a multiple of this size, so it looks alike at any resolution. On
  // a 1000 by 1500 canvas the size is 60, and two lines make a pill (2.6 + 0.9) * 60 = 210 pixels
  // high with its top at 395.
  const size = 0.06 * Math.min(width, height);
  pen.font = fontOf(size);
  const lines = wrap(pen, text, 0.75 * width);
  // The widest line is capped because one long word can exceed the wrapping width; `fillText` gets
  // the same limit below and squeezes such a word into the pill.
  const pill = {
    width: Math.min(0.75 * width, Math.max(...lines.map((line) => pen.measureText(line).width))) + 1.8 * size,
    height: (1.3 * lines.length + 0.9) * size,
  };
  const top = height / 3 - pill.height / 2;
  pen.beginPath();
  pen.roundRect((width - pill.width) / 2, top, pill.width, pill.height, 1.1 * size);
  pen.fillStyle = 'rgb(0 0 0 / 0.6)';
  pen.fill();
  pen.fillStyle = '#fff';
  // The offset of 1.1 is the 0.45 padding plus half a line of 1.3. It relies on the centred
  // alignment and middle baseline that `drawEdits` sets beforehand.
  for (const [index, line] of lines.entries()) pen.fillText(line, width / 2, top + (1.3 * index + 1.1) * size, 0.75 * width);
}

async function drawEdits(photo: File, { rotation, text, emoji }: PhotoEdits): Promise<File> {
  const picture = await createImageBitmap(photo);
  // Only shrinks: 4096 by 3072 becomes 2048 by 1536, while a photo within the limit keeps a scale
  // of 1.
  const scale = Math.min(1, MAX_SIDE / Math.max(picture.width, picture.height));
  const [width, height] = [Math.round(picture.width * scale), Math.round(picture.height * scale)];
  const canvas = document.createElement('canvas');
  // A quarter turn swaps the sides: 90 and 270 leave a remainder of 90, while 0 and 180 leave
  // none.
  [canvas.width, canvas.height] = rotation % 180 ? [height, width] : [width, height];
  const pen = canvas.getContext('2d');
  if (!pen) throw new Error('There is no canvas to draw on.');
  // Moving the origin to the middle makes the photo turn about its own centre. It is then drawn
  // with its unswapped sides, since the rotation does the swapping.
  pen.translate(canvas.width / 2, canvas.height / 2);
  pen.rotate((rotation * Math.PI) / 180);
  pen.drawImage(picture, -width / 2, -height / 2, width, height);
  picture.close();
  // Without this the emoji and the text would be turned along with the photo.
  pen.resetTransform();
  pen.textAlign = 'center';
  pen.textBaseline = 'middle';
  const emojiSize = 0.16 * Math.min(canvas.width, canvas.height);
  pen.font = fontOf(emojiSize);
  pen.fillText(emoji, 0.82 * canvas.width, 0.85 * emojiSize);
  if (text.trim()) drawText(pen, text);
  const drawn = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.9));
  if (!drawn) throw new Error('The photo could not be encoded.');
  // The optional group replaces an extension or adds one: both "roof.PNG" and "roof" become
  // "roof.jpg".
  return new File([drawn], photo.name.replace(/(\.\w+)?$/, '.jpg'), { type: drawn.type });
}

/** The photo with its edits drawn in. `isReady` is false while the latest ones are being drawn. */
export function useEditedPhoto(photo: File, { rotation, text, emoji }: PhotoEdits): { file: File; isReady: boolean } {
  // Identifies a set of edits by value. The drawn file is stored with the id it was made for, so
  // `isReady` is true only when the two agree.
  const id = JSON.stringify([rotation, text, emoji]);
  const isEdited = rotation !== 0 || text.trim() !== '' || emoji !== '';
  const [drawn, setDrawn] = useState({ id: '', file: photo });
  useEffect(() => {
    if (!isEdited) return;
    let isCurrent = true;
    drawEdits(photo, { rotation, text, emoji }).then(
      (file) => isCurrent && setDrawn({ id, file }),
      () => {
        if (!isCurrent) return;
        // Storing the plain photo under this id makes `isReady` true, so a failed drawing does not
        // leave the caller waiting.
        setDrawn({ id, file: photo });
        notify('This photo cannot be edited.', 'error');
      },
    );
    return () => {
      // A drawing cannot be cancelled, so a late one is ignored instead of replacing a newer
      // result.
      isCurrent = false;
    };
  }, [photo, id, isEdited, rotation, text, emoji]);
  return isEdited ? { file: drawn.file, isReady: drawn.id === id } : { file: photo, isReady: true };
}
