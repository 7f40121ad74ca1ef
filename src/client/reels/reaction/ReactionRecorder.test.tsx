// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { ReelItem } from '#/services/records.ts';
import ReactionRecorder from './ReactionRecorder.tsx';

// Tells React that updates run inside act, without which it logs warnings.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

/** Opens the recorder on a device where only these requests succeed. */
async function openRecorder(hasDevices: (constraints: MediaStreamConstraints) => boolean) {
  const getUserMedia = vi.fn(async (constraints: MediaStreamConstraints) => {
    if (!hasDevices(constraints)) throw new DOMException('No device.', 'NotFoundError');
    return { getTracks: () => [] };
  });
  vi.stubGlobal('navigator', { ...navigator, mediaDevices: { getUserMedia } });
  const reel = { id: 'reel_1', creator: { username: 'amara' } } as ReelItem;
  const callbacks = { onTogglePauseReel() {}, onPublishReaction() {}, onClose() {} };
  const container = document.body.appendChild(document.createElement('div'));
  const root = createRoot(container);
  // The async act also waits for the rejected device request and the state change it causes, so
  // the fallback to voice has happened before a test looks.
  await act(async () => root.render(<ReactionRecorder reel={reel} reelCurrentTime={0} isReelPaused={false} {...callbacks} />));
  onTestFinished(() => act(() => root.unmount()));
  return { getUserMedia, container };
}

test('without a camera, the recorder asks for the microphone alone', async () => {
  const { getUserMedia } = await openRecorder(({ video }) => !video);
  // The first request includes video and is refused. That switches the mode to voice, where the
  // video constraint becomes false.
  expect(getUserMedia).toHaveBeenLastCalledWith({ audio: true, video: false });
});

test('without any device, the record button asks again instead of counting down', async () => {
  const { getUserMedia, container } = await openRecorder(() => false);
  await act(async () => container.querySelector<HTMLElement>('[title^=Start]')?.click());
  // Opening makes two requests, with the camera and then without. The click goes back to camera
  // mode, which repeats both, so the total is four.
  expect(getUserMedia).toHaveBeenCalledTimes(4);
  expect(container.querySelector('[role=timer]')).toBeNull();
});
