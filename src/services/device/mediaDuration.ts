import { releaseSource } from '../lib/playback.ts';

const TIMEOUT_MS = 15_000;

/** The length of an audio or video file in seconds, or 0 if it cannot be read. */
export async function readDuration(url: string, signal?: AbortSignal): Promise<number> {
  const probe = document.createElement('video');
  let timer: ReturnType<typeof setTimeout> | undefined;
  const duration = await new Promise<number>((resolve) => {
    const giveUp = () => resolve(0);
    timer = setTimeout(giveUp, TIMEOUT_MS);
    signal?.addEventListener('abort', giveUp);
    probe.preload = 'metadata';
    probe.onerror = giveUp;
    probe.ondurationchange = () => {
      if (Number.isFinite(probe.duration)) resolve(probe.duration);
      // A browser's own WebM recordings have no length in their header; seeking past the end makes it measure one.
      else probe.currentTime = Number.MAX_SAFE_INTEGER;
    };
    probe.src = url;
  });
  clearTimeout(timer);
  probe.ondurationchange = null;
  probe.onerror = null;
  releaseSource(probe);
  return duration;
}

const HEAD_BYTES = 512;
const LENGTH_BYTES = 11;

/** Writes the length into the start of a WebM file, in hexadecimal, if its recorder wrote 0 (Firefox) or nothing (Chromium). */
export function stampDuration(head: string, seconds: number): string {
  const value = new DataView(new ArrayBuffer(8));
  value.setFloat64(0, seconds * 1000);
  const length = `448988${value.getBigUint64(0).toString(16).padStart(16, '0')}`;
  return head.replace(/4489880{16}/, length).replace(/(1853806701f{14}1549a966)([89a-e].)(?!.*448988)/, (_, start, size) => {
    return start + (Number.parseInt(size, 16) + LENGTH_BYTES).toString(16) + length;
  });
}

/** Browsers leave the length out of the WebM files that they record, and players then show 0:00. Returns a file that has it. */
export async function withDuration(media: Blob): Promise<Blob> {
  if (!media.type.startsWith('video/webm')) return media;
  const bytes = new Uint8Array(await media.slice(0, HEAD_BYTES).arrayBuffer());
  const head = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  if (stampDuration(head, 1) === head) return media;
  const url = URL.createObjectURL(media);
  const seconds = await readDuration(url);
  URL.revokeObjectURL(url);
  if (!seconds) return media;
  const stamped = Uint8Array.from(stampDuration(head, seconds).match(/../g) ?? [], (byte) => Number.parseInt(byte, 16));
  return new Blob([stamped, media.slice(HEAD_BYTES)], { type: media.type });
}
