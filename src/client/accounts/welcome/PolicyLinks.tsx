/*
 * Shows a row of text buttons and opens the panel for the pressed one in a full-screen layer. The
 * tab state drives this: a button or the panel itself sets it, and closing sets it back to null.
 */
import { useState } from 'react';
import { ABOUT_TITLES, AboutPanel, type AboutTab } from '#/client/help/index.ts';
import { FullScreen, LazyBoundary, loadFailure, Spinner, useLast } from '#/client/kit/index.ts';

const LABELS = { faq: 'Help Center', terms: ABOUT_TITLES.terms, privacy: ABOUT_TITLES.privacy };

/** Opens the help centre and the policies above the sheet, because guests have no settings drawer. */
export function PolicyLinks({ tabs }: { tabs: (keyof typeof LABELS)[] }) {
  const [tab, setTab] = useState<AboutTab | null>(null);
  // The layer's open flag follows tab, but its title and panel read shownTab. Rendering from tab
  // would unmount the layer on close instead of passing it a false flag.
  const shownTab = useLast(tab);
  return (
    <>
      <p className="flex justify-center gap-x-5 text-xs font-semibold text-muted">
        {tabs.map((one) => (
          <button key={one} type="button" onClick={() => setTab(one)} className="touch-target transition-colors hover:text-white">
            {LABELS[one]}
          </button>
        ))}
      </p>
      {shownTab && (
        <FullScreen open={tab !== null} onClose={() => setTab(null)} back title={ABOUT_TITLES[shownTab]}>
          <LazyBoundary fallback={<Spinner label="Loading" className="mx-auto my-24 block! text-muted" />} errorFallback={loadFailure}>
            <AboutPanel tab={shownTab} onSelectTab={setTab} />
          </LazyBoundary>
        </FullScreen>
      )}
    </>
  );
}
