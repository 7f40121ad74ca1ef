/*
 * Draws the panel that the drawer's view names, on top of the menu. The view leads to one of three
 * frames: the creator studio in an overlay of its own, the subscriptions hub and the about
 * documents in a full-screen frame, the other panels in a side drawer. Panel bodies are looked up
 * by id in a table, and many are loaded on demand behind a spinner. The view itself is owned
 * elsewhere: back, close and tab changes go out through callbacks, and the next view comes back in
 * as props.
 */
import { X } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { TargetBlock } from '#/client/common/PanelBlock.tsx';
import type { PanelProps } from '#/client/common/settingsPanel.ts';
import { ABOUT_TITLES, AboutPanel, type AboutTab, ContentPreferencesPanel, SafetyPanel, SavedItemsPanel } from '#/client/help/index.ts';
import {
  cx,
  FullScreen,
  IconButton,
  LazyBoundary,
  LazyOverlay,
  loadFailure,
  onDemand,
  SideDrawer,
  Spinner,
  useLast,
} from '#/client/kit/index.ts';
import { SubscriptionsHub } from '#/client/wallet/index.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { type DrawerView, type PanelId, savedPostsRequested } from './drawer.ts';

const CreatorStudioView = onDemand(() => import('../studio/CreatorStudioView.tsx'));

/**
 * The about panel is excluded because it needs a tab and a tab callback instead of the shared
 * panel props. The Record type makes a new panel id without an entry here a type error.
 */
const PANELS: Record<Exclude<PanelId, 'about'>, (props: PanelProps) => ReactNode> = {
  premium_plan: () => <SubscriptionsHub />,
  account: onDemand(() => import('./panels/AccountPanel.tsx')),
  accessibility: onDemand(() => import('./panels/HandednessPanel.tsx')),
  devices: onDemand(() => import('./panels/SecurityPanel.tsx')),
  switch_accounts: onDemand(() => import('./panels/SwitchAccountsPanel.tsx')),
  privacy: onDemand(() => import('./panels/PrivacyPanel.tsx')),
  blocked: onDemand(() => import('./panels/BlockedPanel.tsx')),
  wallet_hub: onDemand(() => import('./panels/WalletPanel.tsx')),
  content_prefs: ContentPreferencesPanel,
  community: ({ onCloseDrawer }) => (
    <SavedItemsPanel
      onOpenSaved={() => {
        // Without an account the drawer stays open and no request is sent.
        if (!requireAccount('Sign in to see your saved posts.')) return;
        onCloseDrawer();
        savedPostsRequested.send();
      }}
    />
  ),
  safety_help: SafetyPanel,
};

function Panel({ id, ...props }: PanelProps & { id: keyof typeof PANELS }) {
  // The capital letter matters: JSX would treat a lowercase name as an HTML tag.
  const Shown = PANELS[id];
  return <Shown {...props} />;
}

const LOADING = (
  <div className="grid h-60 place-items-center text-muted">
    <Spinner size={24} label="Loading" />
  </div>
);

/** Turns true one frame after `isOpen`. Two modals that open in the same render hide each other from screen readers. */
function useOpensNext(isOpen: boolean): boolean {
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    const frame = requestAnimationFrame(() => setReady(isOpen));
    return () => cancelAnimationFrame(frame);
  }, [isOpen]);
  // The state turns false a frame late too, so isOpen is checked again to close without that
  // delay.
  return isOpen && isReady;
}

interface PanelFrameProps extends PanelProps {
  view: DrawerView;
  isDrawerOpen: boolean;
  themeClassName?: string;
  onSelectAboutTab(tab: AboutTab): void;
}

/** Shows the active panel over the menu: the studio, the hub and the documents on the whole screen, the others as a second drawer. */
export function PanelFrame({ view, isDrawerOpen, themeClassName, onBack, onCloseDrawer, onSelectAboutTab }: PanelFrameProps) {
  const { activePanel, block, aboutTab, studioTab } = view;
  const mayOpen = useOpensNext(isDrawerOpen);
  // The studio counts as no panel here because it has its own branch below.
  const active = activePanel === 'none' || activePanel === 'creator_studio' ? null : activePanel;
  // The last panel stays rendered while its frame animates out.
  const shown = useLast(active, { keep: true });
  if (mayOpen && activePanel === 'creator_studio') {
    return (
      <LazyOverlay onCancel={onBack}>
        <CreatorStudioView initialTab={studioTab} onClose={onBack} />
      </LazyOverlay>
    );
  }
  if (!shown) return null;

  // Follows the active panel, not the remembered one. After going back from privacy, shown is
  // still 'privacy' but active is null, so the frame closes with its content in place.
  const open = mayOpen && active !== null;
  // The key gives each panel a fresh boundary, so a load failure in one does not carry over to the
  // next.
  const body = (
    <LazyBoundary key={shown} fallback={LOADING} errorFallback={loadFailure}>
      {shown === 'about' ? (
        <AboutPanel tab={aboutTab} onSelectTab={onSelectAboutTab} />
      ) : (
        <TargetBlock value={block}>
          <Panel id={shown} onBack={onBack} onCloseDrawer={onCloseDrawer} />
        </TargetBlock>
      )}
    </LazyBoundary>
  );

  if (shown === 'premium_plan' || shown === 'about') {
    return (
      <FullScreen
        open={open}
        onClose={onBack}
        back
        title={shown === 'about' ? ABOUT_TITLES[aboutTab] : 'Kelumi Subscriptions'}
        action={<IconButton label="Close" icon={X} variant="faint" onClick={onBack} />}
        className={cx('settings-panel', shown === 'about' && themeClassName && `${themeClassName} bg-ground`)}
      >
        {body}
      </FullScreen>
    );
  }
  // A click on the backdrop closes the whole drawer, any other dismissal goes back to the menu.
  // The title comes from the id, so 'switch_accounts' reads 'switch accounts'; replace changes the
  // first underscore, and no id has more than one.
  return (
    <SideDrawer
      open={open}
      onClose={onBack}
      onBack={onBack}
      onDismiss={({ backdrop }) => (backdrop ? onCloseDrawer() : onBack())}
      title={shown.replace('_', ' ')}
      className={cx('settings-panel', themeClassName)}
    >
      {body}
    </SideDrawer>
  );
}
