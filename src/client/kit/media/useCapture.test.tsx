// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import { type Facing, useCapture } from './useCapture.ts';

afterEach(() => {
  vi.unstubAllGlobals();
});

function Camera({ facing }: { facing: Facing }) {
  return useCapture({ video: { width: { ideal: 640 } }, facing }).stream?.id;
}

test('holds only the newest camera and stops every track, also when permission arrives late', async () => {
  const requests: { constraints: unknown; grant(): void }[] = [];
  const stopped: string[] = [];
  const getUserMedia = (constraints: unknown) =>
    new Promise((resolve) => {
      const id = `stream ${requests.length}`;
      requests.push({ constraints, grant: () => resolve({ id, getTracks: () => [{ stop: () => stopped.push(id) }] }) });
    });
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.stubGlobal('navigator', { ...navigator, mediaDevices: { getUserMedia } });
  const container = document.createElement('div');
  const root = createRoot(container);
  const render = (facing: Facing) => act(async () => root.render(<Camera facing={facing} />));
  const grant = (index: number) => act(async () => requests[index]?.grant());

  await render('user');
  await render('environment');
  await render('environment');
  expect(requests.map(({ constraints }) => constraints)).toEqual(
    ['user', 'environment'].map((facingMode) => ({ audio: false, video: { width: { ideal: 640 }, facingMode } })),
  );
  await grant(1);
  await grant(0);
  expect([container.textContent, stopped]).toEqual(['stream 1', ['stream 0']]);

  await render('user');
  expect([container.textContent, stopped]).toEqual(['', ['stream 0', 'stream 1']]);
  await act(async () => root.unmount());
  await grant(2);
  expect(stopped).toEqual(['stream 0', 'stream 1', 'stream 2']);
});
