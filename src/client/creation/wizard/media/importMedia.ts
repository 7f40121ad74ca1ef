// Adds library picks, native picks and camera captures to the selection.
import { Capacitor } from '@capacitor/core';
import { pickFiles } from '#/client/kit/index.ts';
import { canOpenPicture } from '#/services/device/canOpenPicture.ts';
import { canOpenVideo, UnplayableVideo } from '#/services/device/canOpenVideo.ts';
import { readLocalMedia, releaseLocalMedia, rememberLocalMedia } from '#/services/device/localMedia.ts';
import { isAndroidApp, KelumiMediaPicker, type PickedNativeFile } from '#/services/device/nativePlugins.ts';
import { IMAGE_NAME, notify, notifyFailure, VIDEO_NAME } from '#/services/lib/index.ts';
import { overlays } from '#/services/state/overlays.ts';
import { capturePosterFrame } from '../../video/poster.ts';
import { addItems, freePlaces, NO_EDITS, selection, updateItem, type WizardMediaItem } from '../selection.ts';

/** Phones often provide files with a generic MIME type or none. */
function kindOf(name: string, mimeType: string): WizardMediaItem['type'] {
  // The MIME type is lowercased because the tests below compare lowercase text, so 'IMAGE/JPEG'
  // counts as an image.
  const type = mimeType.toLowerCase();
  if (type.startsWith('image/')) return 'image';
  // This line is reached when the type does not start with 'image/', so here the name may decide:
  // a file with an empty type is a video if its name matches VIDEO_NAME. A type that merely
  // contains 'video' also counts, unless the name matches IMAGE_NAME. What remains is treated as
  // an image.
  return type.startsWith('video/') || VIDEO_NAME.test(name) || (type.includes('video') && !IMAGE_NAME.test(name)) ? 'video' : 'image';
}

function itemOfFile(file: File): WizardMediaItem {
  // The object URL doubles as the item's key in the selection. Each call creates a new one, so the
  // same file picked twice gives two separate items.
  const [url, type] = [URL.createObjectURL(file), kindOf(file.name, file.type)];
  // addPicks and addPosters get the file back through this record, so it must exist before the
  // item is handed on.
  rememberLocalMedia(url, { type, file });
  return { ...NO_EDITS, url, type };
}

function itemOfNativePick(filePath: string, { posterPath, name, mimeType = '' }: PickedNativeFile): WizardMediaItem {
  const fileName = name || 'kelumi-media';
  // The web view loads the converted URL, while the record below keeps the device path.
  const [url, type] = [Capacitor.convertFileSrc(filePath), kindOf(fileName, mimeType)];
  rememberLocalMedia(url, { type, filePath, posterPath, fileName, mimeType });
  // A video that comes with a poster from the picker gets its posterUrl here, and addPosters then
  // skips it.
  return { ...NO_EDITS, url, type, posterUrl: type === 'video' && posterPath ? Capacitor.convertFileSrc(posterPath) : undefined };
}

/** One video at a time, because phones have few decoders. */
async function addPosters(items: WizardMediaItem[]): Promise<void> {
  for (const { url } of items.filter(({ type, posterUrl }) => type === 'video' && !posterUrl)) {
    // Browser picks have a File to read. For native picks, the URL is used instead.
    const posterUrl = await capturePosterFrame(readLocalMedia(url).file ?? url);
    // updateItem matches by URL, so a poster that arrives after its item was removed changes
    // nothing.
    if (posterUrl) updateItem(url, { posterUrl });
  }
}

/** Adds the picked files that this browser can open. */
async function addPicks(picks: WizardMediaItem[], describe: (count: number) => string): Promise<void> {
  const opened: WizardMediaItem[] = [];
  const refused: Record<WizardMediaItem['type'], string[]> = { image: [], video: [] };
  selection.set({ isImporting: true });
  for (const pick of picks) {
    // Native picks have no File, so their recorded fileName is kept for the refusal notice.
    const { file, fileName = '' } = readLocalMedia(pick.url);
    // The Android app can convert a video that its web view cannot show.
    const canOpen = pick.type === 'image' ? await canOpenPicture(file ?? pick.url) : !file || (await canOpenVideo(file));
    if (canOpen) opened.push(pick);
    else refused[pick.type].push(file?.name ?? fileName);
  }
  selection.set({ isImporting: false });
  if (refused.image.length > 0) notify(`${refused.image.join(', ')} cannot be opened here. Please choose another photo.`, 'error');
  if (refused.video.length > 0) notify(new UnplayableVideo(refused.video.join(', ')).message, 'error');

  // Meanwhile the wizard may have been closed, or filled by another choice.
  const added = overlays.get().isWizardOpen ? opened.slice(0, freePlaces()) : [];
  // Releases the refused picks and those that no longer fit, or all of them if the wizard was
  // closed. With 4 picks, 1 refused and 2 places free, 2 are added and 2 released. The comparison
  // is by object identity, which works because opened holds the same objects as picks.
  releaseLocalMedia(picks.filter((pick) => !added.includes(pick)).map(({ url }) => url));
  add(added, 'last', describe(added.length));
}

function add(items: WizardMediaItem[], place: 'first' | 'last', notice: string): void {
  if (items.length === 0) return;
  addItems(items, place);
  // Not awaited, so the notice appears at once and posters follow. The items must already be in
  // the selection, because updateItem changes existing items only.
  addPosters(items);
  notify(notice, 'success', { subject: 'selection' });
}

/**
 * The 10 is written out in the text, so it has to change together with MAX_ITEMS.
 */
const refuseMore = (): void => notify('You can select up to 10 media items at a time.', 'error');

export function importPickedFiles(files: File[]): Promise<void> {
  // Cut before the items are made, so that files without a place get no object URL. With 8 items
  // selected and 5 files picked, 2 go on and the notice is shown.
  const items = files.slice(0, freePlaces()).map(itemOfFile);
  if (items.length < files.length) refuseMore();
  return addPicks(items, (count) => `Imported ${count} media files! 📂`);
}

export async function openMediaLibrary(): Promise<void> {
  if (!isAndroidApp()) return importPickedFiles(await pickFiles({ accept: 'image/*,video/*', multiple: true }));
  const limit = freePlaces();
  // Checked before the picker opens, since nothing chosen there could be added.
  if (limit === 0) return refuseMore();
  try {
    const { files } = await KelumiMediaPicker.pickMedia({ limit });
    // Cuts the answer to the limit again and drops picks without a file path, which could not be
    // turned into a URL.
    const items = (files ?? []).slice(0, limit).flatMap((pick) => (pick.filePath ? [itemOfNativePick(pick.filePath, pick)] : []));
    await addPicks(items, (count) => `Imported ${count} media files.`);
  } catch (error) {
    console.warn('[KELUMI] Native media picker failed', error);
    notifyFailure(error, 'Could not open your gallery. Please try again.');
  }
}

export const addSnapshot = (dataUrl: string): void => add([{ ...NO_EDITS, url: dataUrl, type: 'image' }], 'first', 'Captured photo added!');

export function addRecording(recording: Blob): void {
  // Recorders write one of these two containers, whatever they call it. The server rejects a generic type.
  const container = recording.type.includes('mp4') ? 'mp4' : 'webm';
  // The name and the type get the same container: 'video/mp4;codecs=avc1' becomes mp4, and an
  // empty type becomes webm. The 'video/' prefix also makes kindOf return 'video'.
  const file = new File([recording], `kelumi-camera-${Date.now()}.${container}`, { type: `video/${container}` });
  add([itemOfFile(file)], 'first', 'Captured video added!');
}
