/*
 * Hosts the ad suite around one draft object, which the header, the tabs and the dialogs all
 * receive and share. The draft's `tab` decides which tab component is rendered. Two effects feed
 * it from outside: one passes on the item waiting in the `promotion` store, the other adds the
 * user's posts as creatives once they have loaded. A change of identity discards all of this and
 * starts again.
 */
import { useEffect, useState } from 'react';
import { useCurrentUserId, useIdentityKey } from '#/services/accountScope.ts';
import { feedService } from '#/services/feedService.ts';
import { useRequest, useStore } from '#/services/lib/index.ts';
import { promotion } from '#/services/state/promotion.ts';
import { useAdvertiser } from './advertiser.ts';
import { CheckoutDialogs } from './checkout/CheckoutDialogs.tsx';
import { CreateTab } from './create/CreateTab.tsx';
import { type Advertiser, creativeFromPost } from './creatives.ts';
import { addPosts, createDraft, type Draft, promoteItem } from './draft.ts';
import { GuideDialog } from './frame/GuideDialog.tsx';
import { PromoteBackdrop } from './frame/PromoteBackdrop.tsx';
import { PromoteHeader } from './frame/PromoteHeader.tsx';
import { TabBar } from './frame/TabBar.tsx';
import { AdvertWalletTab } from './tabs/AdvertWalletTab.tsx';
import { CampaignsTab } from './tabs/CampaignsTab.tsx';
import { CoachTab } from './tabs/CoachTab.tsx';
import { MilestonesTab } from './tabs/MilestonesTab.tsx';

/**
 * The keys are the values that the draft's `tab` can take, so a new tab needs an entry here.
 */
const TABS = { promote: CreateTab, campaigns: CampaignsTab, wallet: AdvertWalletTab, coach: CoachTab, rewards: MilestonesTab };

const POSTS_LIMIT = 30;

/** Offers the creator's own posts. If they cannot be loaded, the samples remain. */
function useOwnPosts(draft: Draft, { name, username, avatar, isVerified }: Advertiser): void {
  const load = () => feedService.getMyPosts(POSTS_LIMIT);
  const { data: posts } = useRequest(useCurrentUserId(), load, 'Could not load published creator content for ads suite');
  // `useAdvertiser` returns a new object on each render. Depending on its fields instead keeps the
  // effect from adding the posts again every time the screen renders.
  useEffect(() => {
    const advertiser = { name, username, avatar, isVerified };
    if (posts)
      addPosts(
        draft,
        posts.map((post) => creativeFromPost(post, advertiser)),
      );
  }, [draft, posts, name, username, avatar, isVerified]);
}

function PromoteScreen() {
  const advertiser = useAdvertiser();
  const item = useStore(promotion, ({ quickPromoteItem }) => quickPromoteItem);
  // The initializer counts only on mount, so later changes of the advertiser or the item keep the
  // same draft and the work in it.
  const [draft] = useState(() => createDraft(advertiser, item));
  // Catches an item that is chosen while the screen is already mounted. It also runs after the
  // first render, with the item that `createDraft` was given.
  useEffect(() => {
    if (item) promoteItem(draft, item);
  }, [draft, item]);
  useOwnPosts(draft, advertiser);

  const tab = useStore(draft, (state) => state.tab);
  const Tab = TABS[tab];
  return (
    // As high as the window above the bottom bar, for the coach's conversation to fill.
    <div className="relative isolate flex min-h-[calc(100dvh-env(safe-area-inset-bottom)-3.625rem-var(--bottom-stack,0px))] flex-col">
      <PromoteBackdrop />
      <PromoteHeader draft={draft} />
      <TabBar draft={draft} />
      <Tab draft={draft} />
      <GuideDialog draft={draft} />
      <CheckoutDialogs draft={draft} />
    </div>
  );
}

/** Where creators prepare a paid promotion. Another account starts afresh. */
export default function AdsManager() {
  // A new key makes React remount the screen, which drops the draft and the state of its children.
  return <PromoteScreen key={useIdentityKey()} />;
}
