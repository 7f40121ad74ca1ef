// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { setIdentity } from '#/services/accountScope.ts';
import { homeFeed } from '#/services/state/homeFeed.ts';
import { overlays } from '#/services/state/overlays.ts';
import { promotion } from '#/services/state/promotion.ts';
import { fakeApi } from '#/services/testing/fakePage.ts';
import { BadgeFeedPreview } from './interactiveMockUps.tsx';

// Separates what loading the card does from what the clicks do. The card is mounted and its lazy
// parts are awaited under a first fake API; a second one then returns the list that must still be
// empty after the clicks.
test('the sample card is silent and only changes its own like', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  fakeApi(() => ({}));
  setIdentity('usr_ada', 'usr_ada');
  const outside = () => [homeFeed.get(), overlays.get(), promotion.get()];
  const page = document.createElement('div');
  document.body.append(page);
  const root = createRoot(page);
  onTestFinished(() => act(async () => root.unmount()));
  await act(async () => root.render(<BadgeFeedPreview />));
  // The card, then its media.
  await act(() => vi.dynamicImportSettled());
  await act(() => vi.dynamicImportSettled());
  expect(page.querySelector('video')).toBeNull();

  // Taken once loading has settled, so state that changes during the mount is not blamed on a
  // click.
  const before = outside();
  const sent = fakeApi(() => ({}));
  // A separate `act` for each button lets React render one click's result before the next click
  // reads it.
  for (const button of page.querySelectorAll('button')) await act(async () => button.click());
  // The prefix is enough to find the button, as the sample post has an empty id. One click turns
  // the like from false to true.
  expect(page.querySelector('[id^=btn-react]')?.getAttribute('aria-pressed')).toBe('true');
  expect([outside(), sent, document.querySelectorAll('[role=dialog]').length]).toEqual([before, [], 0]);
});
