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

const HEAD_BYTES = 2048;
const WEBM_LENGTH_BYTES = 11;

function stampWebm(head: string, seconds: number): string {
  const value = new DataView(new ArrayBuffer(8));
  value.setFloat64(0, seconds * 1000);
  const length = `448988${value.getBigUint64(0).toString(16).padStart(16, '0')}`;
  // Firefox writes 0, Chromium nothing.
  return head.replace(/4489880{16}/, length).replace(/(1853806701f{14}1549a966)([89a-e].)(?!.*448988)/, (_, start, size) => {
    return start + (Number.parseInt(size, 16) + WEBM_LENGTH_BYTES).toString(16) + length;
  });
}

/** Chromium writes 0 for the movie ("mvhd"), and the length of its first slice, in the wrong unit, for each track ("mdhd"). */
function stampMp4(head: string, seconds: number): string {
  const isFragmented = head.includes('6d766578');
  if (!isFragmented) return head;
  return head.replace(/(6d(?:76|64)686401000000.{32}(.{8})).{16}/g, (_, start, unitsPerSecond) => {
    const length = Math.round(seconds * Number.parseInt(unitsPerSecond, 16));
    return start + length.toString(16).padStart(16, '0');
  });
}

/** Writes the length into the start of a browser's own WebM or MP4 recording, in hexadecimal. Leaves other files unchanged. */
export const stampDuration = (head: string, seconds: number): string => stampMp4(stampWebm(head, seconds), seconds);

/** Browsers write no length or a wrong one into the files that they record, and players then show 0:00. Returns a file that has it. */
export async function withDuration(media: Blob): Promise<Blob> {
  if (!/^(audio|video)\/(webm|mp4)/.test(media.type)) return media;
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
