import { useState } from 'react';
import { Button } from '#/client/kit/index.ts';
import { creatorInteractionService } from '#/services/creatorInteractionService.ts';
import { notify, notifyFailure } from '#/services/lib/index.ts';
import { kelumiSubscriptionService, type TestEntitlement } from '#/services/subscriptionService.ts';

const SWITCHES: [label: string, entitlement: TestEntitlement][] = [
  ['Starter · ₦500', { productType: 'creator_tools', planId: 'creator_badge' }],
  ['Pro · ₦1,000', { productType: 'creator_tools', planId: 'creator_pro' }],
  ['Elite · ₦2,500', { productType: 'creator_tools', planId: 'creator_elite' }],
  ['Custom Like · ₦100/wk', { productType: 'creator_interaction_identity', planId: 'weekly' }],
  ['Custom Like · ₦300/mo', { productType: 'creator_interaction_identity', planId: 'monthly' }],
  ['Comment · ₦200', { productType: 'comment_creator', planId: 'comment_creator_plus' }],
  ['Comment · ₦500', { productType: 'comment_creator', planId: 'comment_creator_pro' }],
];

async function switchTo(entitlement: TestEntitlement, themeId: string): Promise<void> {
  await kelumiSubscriptionService.setTestEntitlement(entitlement);
  if (entitlement.productType === 'creator_interaction_identity') await creatorInteractionService.save(themeId);
}

/** Grants and clears entitlements without payment, for accounts that the server marks as test accounts. */
export function TestPanel({ themeId, onChanged }: { themeId: string; onChanged(): Promise<void> }) {
  const [isRunning, setRunning] = useState(false);

  async function run(request: Promise<unknown>, done: string, fallback: string) {
    setRunning(true);
    await request.then(onChanged).then(
      () => notify(`${done} No wallet payment was made.`),
      (error) => notifyFailure(error, fallback),
    );
    setRunning(false);
  }

  const clear = () =>
    run(kelumiSubscriptionService.clearTestEntitlements(), 'Test premium benefits cleared.', 'Could not clear test benefits.');

  return (
    <fieldset disabled={isRunning} className="min-w-0 rounded-sheet border border-dashed border-amber/40 bg-panel p-4">
      <p className="text-xs font-bold text-amber">Dedicated test account</p>
      <h3 className="mt-0.5 font-extrabold text-white">Switch premium entitlements</h3>
      <div className="mt-3 grid grid-cols-2 gap-2 sm:grid-cols-3">
        {SWITCHES.map(([label, entitlement]) => (
          <button
            key={label}
            type="button"
            onClick={() => run(switchTo(entitlement, themeId), 'Test entitlement switched.', 'Could not switch test entitlement.')}
            className="min-h-11 rounded-card bg-white/5 px-2 text-xs font-bold text-white transition-colors enabled:hover:bg-white/10 disabled:opacity-45"
          >
            {label}
          </button>
        ))}
      </div>
      <Button variant="danger" fullWidth onClick={clear} className="mt-3">
        Clear test benefits
      </Button>
    </fieldset>
  );
}
