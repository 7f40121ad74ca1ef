import { downloadFile } from '#/services/lib/index.ts';

/** "Kelumi_@amara.mp4". */
export function buildExportFileName(handle: string, ending = '.mp4'): string {
  return `Kelumi_@${handle.replace(/\W/g, '') || 'creator'}${ending}`;
}

const PICTURE_ENDINGS: Record<string, string> = {
  'image/jpeg': '.jpg',
  'image/png': '.png',
  'image/webp': '.webp',
  'image/gif': '.gif',
  'image/avif': '.avif',
};

/** A picture keeps its own ending; everything else is a video. */
function fileNameFor(handle: string, type: string, url: string): string {
  const [, pictureEnding] = /(\.(?:jpe?g|png|webp|gif|avif))(?:[?#]|$)/i.exec(url) ?? [];
  return buildExportFileName(handle, PICTURE_ENDINGS[type] ?? (type.startsWith('video/') ? undefined : pictureEnding));
}

const isForeign = (url: string): boolean => new URL(url, window.location.href).origin !== window.location.origin;

/** Saves the source itself under the export's file name. */
export async function downloadWithExportName(url: string, handle: string, signal?: AbortSignal): Promise<void> {
  let answer: Response;
  try {
    answer = await fetch(url, { signal });
  } catch (error) {
    if (signal?.aborted || !isForeign(url)) throw error;
    // Another origin may refuse to be read and still hand out its file.
    downloadFile(url, fileNameFor(handle, '', url));
    return;
  }
  if (!answer.ok) throw new Error(`The media answered ${answer.status}.`);
  const file = await answer.blob();
  signal?.throwIfAborted();
  downloadFile(file, fileNameFor(handle, file.type, url));
}
