/*
 * Renders a card that names a creator, explains the suggestion and offers to support or dismiss
 * it. The explanation is built from two codes in the opportunity, which are looked up in the
 * tables below. The card keeps no state and does not hide itself, so the two callbacks must do
 * that.
 */
import { X } from 'lucide-react';
import { Button, IconButton, PersonLine } from '#/client/kit/index.ts';
import { actOnSupportOpportunity, dismissSupportOpportunity } from '#/services/state/support.ts';
import type { SupportOpportunity } from '#/services/supportService.ts';

/**
 * The first sentence, by `reason`. A code that is not listed adds no sentence.
 */
const REASONS: Record<string, string | undefined> = {
  high_affinity: 'You keep coming back to their work.',
  repeat_engagement: 'You have been engaging with this creator regularly.',
  deep_engagement: "You have been spending meaningful time with this creator's work.",
};

const DECISIONS: Record<string, string | undefined> = {
  repeat_support: 'You have supported this creator before.',
  relationship: 'Your connection with this creator is growing.',
  high_engagement: "You've been engaging deeply with this creator.",
};
/**
 * Stands in for a `decisionReason` that is not listed, so the explanation is never empty.
 */
const DEFAULT_DECISION = 'Their work has been a strong match for you.';

interface SupportOpportunityCardProps {
  opportunity: SupportOpportunity;
  /** Both default to the actions for the app-wide suggestion. */
  onSupport?(): void;
  onDismiss?(): void;
}

/** Suggests supporting a creator whose posts the user engages with. */
export function SupportOpportunityCard(props: SupportOpportunityCardProps) {
  // Each callback has its own default. A caller that shows another opportunity should pass both,
  // or the one left out acts on the app-wide suggestion.
  const { opportunity, onSupport = actOnSupportOpportunity, onDismiss = dismissSupportOpportunity } = props;
  const { creator, reason, decisionReason, suggestedSupport } = opportunity;
  // "high_affinity" with "relationship" gives "You keep coming back to their work. Your connection
  // with this creator is growing." The filter drops a missing first sentence, which would
  // otherwise leave a leading space.
  const explanation = [REASONS[reason], DECISIONS[decisionReason] ?? DEFAULT_DECISION].filter(Boolean).join(' ');
  return (
    <section aria-label="Creator support suggestion" className="surface glow min-w-0 p-4">
      <PersonLine
        name={creator.displayName}
        handle={creator.username}
        avatar={creator.avatarUrl}
        verified={creator.isVerified}
        avatarSize={48}
        ring
      >
        <IconButton label="Dismiss support suggestion" icon={X} iconSize={18} variant="faint" onClick={onDismiss} className="-mt-3 -mr-2" />
      </PersonLine>
      <h3 className="mt-3 text-lg font-bold text-white">A creator you value</h3>
      <p className="mt-1 text-base text-soft">{explanation}</p>
      <div className="mt-4 flex items-center gap-3">
        <Button variant="accent" onClick={onSupport} className="flex-1">
          {suggestedSupport === 'tip' ? 'Support creator' : 'View creator'}
        </Button>
        <span className="rounded-full bg-raised px-3 py-1 text-xs font-bold text-muted">Optional</span>
      </div>
      <p className="mt-3 text-sm text-muted">No pressure. Dismiss anytime.</p>
    </section>
  );
}
