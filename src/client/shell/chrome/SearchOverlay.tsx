import { useEffect } from 'react';
import { LazyBoundary, loadFailure } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeSearch, search } from '#/services/state/search.ts';
import { SearchPanel } from '../lazyScreens.ts';

function closeOnEscape({ key, target }: KeyboardEvent): void {
  if (key !== 'Escape') return;
  closeSearch();
  // The field opens the panel on focus, so it must lose focus to be able to open it again.
  if (target instanceof HTMLInputElement) target.blur();
}

/** The panel under the header's search field. It is only as tall as its content, so that matching posts show below it. */
export function SearchOverlay() {
  const isOpen = useStore(search, (state) => state.isOpen);
  useEffect(() => {
    if (!isOpen) return;
    window.addEventListener('keydown', closeOnEscape);
    return () => window.removeEventListener('keydown', closeOnEscape);
  }, [isOpen]);
  if (!isOpen) return null;
  return (
    <>
      <button type="button" aria-hidden tabIndex={-1} onClick={closeSearch} className="fixed inset-0 z-28 cursor-default bg-black/55" />
      <div className="fixed inset-x-0 top-[calc(env(safe-area-inset-top)+60px)] z-28 mx-auto max-h-[calc(100dvh-env(safe-area-inset-top)-env(safe-area-inset-bottom)-124px)] max-w-column overflow-y-auto overscroll-contain rounded-b-sheet border-b border-hairline bg-ground px-4 pt-4 pb-6">
        <LazyBoundary fallback={<div role="status" aria-label="Loading search" className="h-19" />} errorFallback={loadFailure}>
          <SearchPanel />
        </LazyBoundary>
      </div>
    </>
  );
}
