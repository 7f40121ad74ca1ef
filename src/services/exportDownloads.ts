import { extensionOfType } from '#/shared/mediaTypes.ts';
import { downloadFile, IMAGE_NAME } from './lib/index.ts';

/** For example "Kelumi_@amara.mp4". */
export function buildExportFileName(handle: string, extension = '.mp4'): string {
  return `Kelumi_@${handle.replace(/\W/g, '') || 'creator'}${extension}`;
}

/** Images and WebM videos keep their own extension. Anything else is saved as an MP4. */
function fileNameFor(handle: string, type: string, url: string): string {
  const ownExtension = /^image\/|^video\/webm/.test(type) && extensionOfType(type);
  if (ownExtension) return buildExportFileName(handle, `.${ownExtension}`);
  return buildExportFileName(handle, type.startsWith('video/') ? undefined : IMAGE_NAME.exec(url)?.[0]);
}

export const saveWithExportName = (file: Blob, handle: string, url = ''): void => downloadFile(file, fileNameFor(handle, file.type, url));

const isCrossOrigin = (url: string): boolean => new URL(url, window.location.href).origin !== window.location.origin;

/** Downloads the unmodified source under the export's file name. */
export async function downloadWithExportName(url: string, handle: string, signal?: AbortSignal): Promise<void> {
  let response: Response;
  try {
    response = await fetch(url, { signal });
  } catch (error) {
    if (signal?.aborted || !isCrossOrigin(url)) throw error;
    // CORS may block the fetch while a plain download link still works.
    downloadFile(url, fileNameFor(handle, '', url));
    return;
  }
  if (!response.ok) throw new Error(`The media request failed with status ${response.status}.`);
  const file = await response.blob();
  signal?.throwIfAborted();
  saveWithExportName(file, handle, url);
}
