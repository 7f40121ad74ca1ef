// @vitest-environment happy-dom
import { act, useRef } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { usePlaybackRecovery } from './usePlaybackRecovery.ts';

const NETWORK = 2;
const DECODE = 3;

let root: Root;
let video: HTMLVideoElement;

function Player() {
  const ref = useRef<HTMLVideoElement>(null);
  const { hasFailed } = usePlaybackRecovery(ref, { playing: true, muted: true, isCovered: false, onMuted: vi.fn() });
  return (
    <>
      <video ref={ref} />
      {hasFailed && 'failed'}
    </>
  );
}

beforeEach(async () => {
  vi.useFakeTimers();
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockReturnValue();
  const page = document.createElement('div');
  root = createRoot(page);
  await act(async () => root.render(<Player />));
  video = page.querySelector('video') as HTMLVideoElement;
});
afterEach(async () => {
  await act(async () => root.unmount());
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const emit = (name: string, state: object) =>
  act(async () => {
    for (const [key, value] of Object.entries(state)) Object.defineProperty(video, key, { value, configurable: true });
    video.dispatchEvent(new Event(name));
  });

/** Plays from the start until an error at `seconds`, and waits for what follows. */
async function playUntil(seconds: number, code: number): Promise<void> {
  await emit('loadeddata', { error: null, readyState: 4, videoWidth: 360, currentTime: 0 });
  await emit('timeupdate', { currentTime: seconds });
  await emit('error', { error: { code, MEDIA_ERR_DECODE: DECODE } });
  await act(() => vi.advanceTimersByTimeAsync(60_000));
}

const hasFailed = () => video.parentElement?.textContent === 'failed';

test('a damaged file is restarted twice', async () => {
  for (const seconds of [3.6, 3.58, 3.61]) {
    expect(hasFailed()).toBe(false);
    await playUntil(seconds, DECODE);
  }
  expect(hasFailed()).toBe(true);
  expect(video.load).toHaveBeenCalledTimes(2);
});

test('a video on a bad connection is restarted for as long as it gets further', async () => {
  for (const seconds of [4, 8, 12, 16]) await playUntil(seconds, NETWORK);
  expect(hasFailed()).toBe(false);
  expect(video.load).toHaveBeenCalledTimes(4);
});

test('a video whose picture the browser cannot decode stops', async () => {
  vi.spyOn(video, 'pause');
  await emit('timeupdate', { readyState: 1, videoWidth: 0, played: { length: 1, start: () => 0, end: () => 1 } });
  expect(video.pause).toHaveBeenCalled();
  expect(hasFailed()).toBe(true);
});
