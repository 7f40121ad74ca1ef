// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { ReelItem } from '#/services/records.ts';
import ReactionRecorder from './ReactionRecorder.tsx';

test('without a camera, the recorder asks for the microphone alone', async () => {
  const getUserMedia = vi.fn(async ({ video }: MediaStreamConstraints) => {
    if (video) throw new DOMException('No camera.', 'NotFoundError');
    return { getTracks: () => [] };
  });
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.stubGlobal('navigator', { ...navigator, mediaDevices: { getUserMedia } });
  const reel = { id: 'reel_1', creator: { username: 'amara' } } as ReelItem;
  const callbacks = { onTogglePauseReel() {}, onPublishReaction() {}, onClose() {} };
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<ReactionRecorder reel={reel} reelCurrentTime={0} isReelPaused={false} {...callbacks} />));
  expect(getUserMedia).toHaveBeenLastCalledWith({ audio: true, video: false });
});
