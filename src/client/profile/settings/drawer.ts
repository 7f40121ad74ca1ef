import type { AboutTab } from '#/client/help/index.ts';
import type { StudioTab } from '../studio/CreatorStudioView.tsx';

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
  aboutTab: AboutTab;
  studioTab: StudioTab;
}

/** A return from a subscription payment and a Custom Like link both start on the subscriptions hub. */
export function initialView(search: string): DrawerView {
  const query = new URLSearchParams(search);
  const isForHub = query.has('creator_interaction') || query.has('kelumi_subscription');
  return { activePanel: isForHub ? 'premium_plan' : 'none', aboutTab: 'faq', studioTab: 'overview' };
}
