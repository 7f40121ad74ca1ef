/*
 * Shows the bar that stays at the top of the Promote screen, with the way back, the guide and the
 * advert balance. Back changes the navigation of the app, while the other two buttons only write
 * to the draft: one sets the overlay, the other the tab.
 */
import { ChevronLeft, CircleHelp, Wallet } from 'lucide-react';
import { IconButton } from '#/client/kit/index.ts';
import { formatNaira, useStore } from '#/services/lib/index.ts';
import { openTab } from '#/services/state/navigation.ts';
import type { Draft } from '../draft.ts';

export function PromoteHeader({ draft }: { draft: Draft }) {
  // Formatted in the selector, so one string serves both the visible text and the label for screen
  // readers. It is the advert wallet's balance, not the main wallet's.
  const balance = useStore(draft, ({ advertWallet }) => formatNaira(advertWallet.available));
  return (
    <header className="sticky top-0 z-20 flex items-center bg-ground/92 px-3 pt-[calc(env(safe-area-inset-top)+0.5rem)] pb-2 backdrop-blur-xl">
      <IconButton label="Back" icon={ChevronLeft} onClick={() => openTab('home')} />
      <h1 className="min-w-0 flex-1 truncate pl-1 text-lg font-extrabold text-white">Promote</h1>
      <IconButton label="Promote Guide" icon={CircleHelp} variant="faint" onClick={() => draft.set({ overlay: 'guide' })} />
      <button
        type="button"
        aria-label={`Advert Wallet, ${balance}`}
        onClick={() => draft.set({ tab: 'wallet' })}
        className="touch-target mr-1 ml-1 flex h-9 items-center gap-2 rounded-full bg-card px-3.5 text-sm font-bold text-white tabular-nums transition duration-150 hover:bg-raised active:scale-95"
      >
        <Wallet aria-hidden size={16} className="text-amber" />
        {balance}
      </button>
    </header>
  );
}
