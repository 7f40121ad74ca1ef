import type { AboutTab } from '#/client/help/index.ts';
import { windowSignal } from '#/services/lib/index.ts';
import type { StudioTab } from '../studio/CreatorStudioView.tsx';

/** Asks the user's profile, which is behind the drawer, for its saved posts. */
export const savedPostsRequested = windowSignal('kelumi:show-saved-posts');

export type PanelId =
  | 'premium_plan'
  | 'account'
  | 'accessibility'
  | 'devices'
  | 'switch_accounts'
  | 'privacy'
  | 'blocked'
  | 'wallet_hub'
  | 'content_prefs'
  | 'community'
  | 'safety_help'
  | 'about';

/** What the drawer shows on top of its menu. */
export interface DrawerView {
  activePanel: PanelId | 'creator_studio' | 'none';
  /** The title of the panel's block to scroll to. */
  block?: string;
  aboutTab: AboutTab;
  studioTab: StudioTab;
}

/** A return from a subscription payment and a Custom Like link both start on the subscriptions hub. */
export function initialView(search: string): DrawerView {
  const query = new URLSearchParams(search);
  const isForHub = query.has('creator_interaction') || query.has('kelumi_subscription');
  return { activePanel: isForHub ? 'premium_plan' : 'none', aboutTab: 'faq', studioTab: 'overview' };
}
