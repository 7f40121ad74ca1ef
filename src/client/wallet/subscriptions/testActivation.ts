/*
 * Activates a Custom Like theme for a test account and reports success only after the server has
 * confirmed it twice, once in the save reply and once through the public profile. The steps run
 * strictly in order: validate the theme, compare account and session, grant a pass if none is
 * running, save, then look up publicly. A step that fails throws an error whose message is meant
 * for the user, and the later steps do not run.
 */
import { currentUserId } from '#/services/accountScope.ts';
import { creatorInteractionService } from '#/services/creatorInteractionService.ts';
import { kelumiSubscriptionService } from '#/services/subscriptionService.ts';
import { requireTheme } from './themes.ts';

/**
 * Part of the success message and of each error built in this file, so that the user knows no
 * money moved.
 */
const NO_PAYMENT = 'No wallet payment was made.';

/** The waits before the second and third public lookup. */
const RETRY_DELAYS_MS = [350, 700];

async function requirePublicIdentity(userId: string, themeId: string): Promise<void> {
  // A copy, because shift removes entries; emptying the shared constant would leave later
  // activations without retries.
  const delays = [...RETRY_DELAYS_MS];
  for (;;) {
    const { isActive, category } = await creatorInteractionService.refreshOwnPublic(userId);
    if (isActive && category === themeId) return;
    // The first lookup runs at once, the second after 350 ms and the third after another 700 ms.
    // With no delay left, the third mismatch is final and throws.
    const delay = delays.shift();
    if (delay === undefined) {
      const details = { selectedCategory: themeId, publicCategory: category, publicIsActive: isActive, verifiedUserId: userId };
      console.warn('[Custom Like] Public identity verification failed.', details);
      throw new Error(
        `Your Custom Like is saved, but the public feed check returned active=${isActive ? 'yes' : 'no'} and theme=${category}; expected theme=${themeId}. ${NO_PAYMENT}`,
      );
    }
    await new Promise((resolve) => setTimeout(resolve, delay));
  }
}

/**
 * The account is checked first, since the other settings mean nothing if they belong to someone
 * else. Then the entitlement must be active and the saved category must equal the requested one.
 */
async function saveTheme(userId: string, themeId: string): Promise<void> {
  const { userId: savedUserId, settings } = await creatorInteractionService.save(themeId);
  const categories = { selectedCategory: themeId, serverCategory: settings.category };
  if (savedUserId !== userId) {
    console.warn('[Custom Like] Account identity changed during activation.', { expectedUserId: userId, savedUserId });
    throw new Error(
      `Your signed-in Kelumi account changed before Custom Like activation could be confirmed. ${NO_PAYMENT} Reopen the subscription page while signed in to the intended account.`,
    );
  }
  if (!settings.isActive) {
    console.warn('[Custom Like] Entitlement verification failed.', { status: 'inactive', ...categories });
    throw new Error(`The server did not confirm an active Custom Like entitlement. Your selected theme was ${themeId}. ${NO_PAYMENT}`);
  }
  if (settings.category !== themeId) {
    console.warn('[Custom Like] Saved theme verification failed.', categories);
    throw new Error(`The server saved a different Custom Like theme (selected: ${themeId}; server: ${settings.category}). ${NO_PAYMENT}`);
  }
}

/** Grants a test account a Custom Like pass, saves the theme and checks that others see it. Returns the message to show. */
export async function activateTestAccess(themeId: string, planId: 'weekly' | 'monthly'): Promise<string> {
  const { label } = requireTheme(themeId);
  const { userId: owner, subscription } = await creatorInteractionService.get();
  // Read after the account reply has arrived, so a session that changed during the request is
  // compared as it is now.
  const userId = currentUserId();
  if (!userId) {
    throw new Error(
      `Kelumi could not confirm an active signed-in session. Please reopen Kelumi and sign in if your session has expired. ${NO_PAYMENT}`,
    );
  }
  // An empty owner is let through; only a different one stops the activation.
  if (owner && owner !== userId) {
    throw new Error(
      `Your Kelumi session and Custom Like account do not match. Please reopen the page for the account you intend to use. ${NO_PAYMENT}`,
    );
  }
  // Status alone is not enough: a pass marked active whose expiresAt, in milliseconds, has passed
  // counts as none.
  const hasPass = subscription?.status === 'active' && subscription.expiresAt > Date.now();
  // Must precede saveTheme, which rejects settings that are not active.
  if (!hasPass) await kelumiSubscriptionService.setTestEntitlement({ productType: 'creator_interaction_identity', planId });
  await saveTheme(userId, themeId);
  await requirePublicIdentity(userId, themeId);
  return `Custom Like is active. Your ${label} icon is now confirmed on the public creator profile. ${NO_PAYMENT}`;
}
