/*
 * Lets the user choose the side of the screen on which post controls appear, with a small sketch
 * for each choice. A click shows the new side at once, saves it to the account and then hands the
 * display back to the saved value. The result is announced, or reported as a failure.
 */
import { Heart, MessageCircle, Send } from 'lucide-react';
import { useState } from 'react';
import { PanelBlock } from '#/client/common/PanelBlock.tsx';
import { announce } from '#/client/common/settingsPanel.ts';
import { cx } from '#/client/kit/index.ts';
import { authService } from '#/services/auth/index.ts';
import { notifyFailure } from '#/services/lib/index.ts';
import { useHandedness } from '#/services/state/currentUserCard.ts';
import { requireAccount } from '#/services/state/onboarding.ts';

/**
 * The order here is the order of the buttons. The Side type is derived from this list, so the two
 * cannot drift apart.
 */
const SIDES = ['right', 'left'] as const;
type Side = (typeof SIDES)[number];

/** A miniature post with its controls on the given side. */
const Sketch = ({ side }: { side: Side }) => (
  <span aria-hidden className={cx('mb-3 flex h-28 w-full gap-2 rounded-card bg-white/6 p-2.5', side === 'left' && 'flex-row-reverse')}>
    <img src="/demo/singer.jpg" alt="" className="min-w-0 flex-1 rounded-tail object-cover" />
    <span className="flex flex-col justify-end gap-2 text-white">
      <Heart size={15} />
      <MessageCircle size={15} />
      <Send size={15} />
    </span>
  </span>
);

export default function HandednessPanel() {
  const saved = useHandedness();
  const [pending, setPending] = useState<Side>();
  // A choice still being saved takes precedence over the stored one; with nothing pending, the
  // stored side shows.
  const shown = pending ?? saved;

  async function choose(side: Side): Promise<void> {
    if (!requireAccount('Sign in to change your settings.')) return;
    setPending(side);
    const result = await authService.updateProfile({ handedness: side });
    // Clears the choice after success and failure alike, so a failed save falls back to the stored
    // side. It is cleared only if it is still the latest: after left and then right, the end of
    // the left save finds 'right' pending and leaves it alone.
    setPending((latest) => (latest === side ? undefined : latest));
    if (result.success) announce(`Home feed and Reels controls moved to the ${side}.`);
    else notifyFailure(result, result.error, { subject: 'settings' });
  }

  return (
    <PanelBlock title="Handedness Mode">
      <p className="text-sm text-muted">
        Choose which side the interaction controls appear on in Home feed and Reels. You can change this at any time.
      </p>
      <div className="mt-1 grid grid-cols-2 gap-3">
        {SIDES.map((side) => (
          <button
            key={side}
            type="button"
            aria-pressed={side === shown}
            onClick={() => choose(side)}
            className="selectable rounded-media p-2 pb-3"
          >
            <Sketch side={side} />
            <span className="block font-bold text-white first-letter:uppercase">{side}-handed</span>
            <span className="block text-xs text-muted">Controls on the {side}</span>
          </button>
        ))}
      </div>
    </PanelBlock>
  );
}
