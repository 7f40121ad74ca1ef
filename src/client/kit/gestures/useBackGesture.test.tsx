// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useBackGesture } from './useBackGesture.ts';

const onBack = vi.fn();
function Screen({ isOpen }: { isOpen: boolean }) {
  useBackGesture(isOpen, onBack);
  return null;
}

test('handles every back gesture while active, and none afterwards', () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 (Linux; Android 15)');
  const watchers = new Set<FakeWatcher>();
  class FakeWatcher {
    onclose?: () => void;
    constructor() {
      watchers.add(this);
    }
    destroy() {
      watchers.delete(this);
    }
  }
  vi.stubGlobal('CloseWatcher', FakeWatcher);
  const goBack = () =>
    act(() => {
      const [watcher] = watchers;
      // Like the browser, which drops a watcher before it reports the gesture.
      if (watcher) watchers.delete(watcher);
      watcher?.onclose?.();
    });

  const root = createRoot(document.createElement('div'));
  act(() => root.render(<Screen isOpen />));
  goBack();
  goBack();
  expect(onBack).toHaveBeenCalledTimes(2);
  act(() => root.render(<Screen isOpen={false} />));
  expect(watchers.size).toBe(0);
});
