import { useDeferredValue, useState } from 'react';
import { AccountSwitcherSheet } from '#/client/accounts/index.ts';
import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import { OverlaySlot, onDemand } from '#/client/kit/index.ts';
import { useIdentityKey } from '#/services/accountScope.ts';
import { useAuthState } from '#/services/auth/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { navigation } from '#/services/state/navigation.ts';
import { OwnProfile } from './page/OwnProfile.tsx';
import { GuestProfile, ProfileSkeleton } from './page/placeholders.tsx';
import { VisitedProfile } from './page/VisitedProfile.tsx';

const KelumiSidebar = onDemand(() => import('./settings/KelumiSidebar.tsx'));

// "Log Out" is in the drawer and must work offline, so the drawer is cached together with this page.
KelumiSidebar.preload();

/** The profile tab: the user's own profile, another account's, or an empty one for a guest. */
export default function ProfilePage() {
  // Deferred like the tab itself, so that going back to Home does not show the own profile in between.
  const { target, depth } = useDeferredValue(
    useStore(navigation, ({ profileTarget, places }) => ({ target: profileTarget, depth: places.length })),
  );
  const identity = useIdentityKey();
  const { user } = useAuthState();
  const [overlay, setOverlay] = useState<'settings' | 'accounts' | null>(null);
  // One of the two may close after the other has opened.
  const close = (name: typeof overlay) => () => setOverlay((current) => (current === name ? null : current));

  const isOwn = !target || target.id === user?.id;
  // Another profile or viewer starts afresh: first tab, no open overlays, no late responses.
  const key = `${identity} ${depth} ${isOwn ? '' : relationshipTarget(target)}`;
  const screen = () => {
    if (!identity) return <ProfileSkeleton />;
    if (!isOwn) return <VisitedProfile key={key} card={target} />;
    if (!user) {
      return (
        <>
          <h1 className="sr-only">Profile</h1>
          <GuestProfile />
        </>
      );
    }
    return <OwnProfile key={key} user={user} onOpenMenu={() => setOverlay('settings')} onSwitchAccount={() => setOverlay('accounts')} />;
  };

  return (
    <>
      {screen()}
      {/* Outside the screen, because both can change the account while they are open. */}
      <OverlaySlot keep open={overlay === 'accounts'} onClose={close('accounts')}>
        {(isOpen) => <AccountSwitcherSheet isOpen={isOpen} onClose={close('accounts')} />}
      </OverlaySlot>
      <OverlaySlot keep open={overlay === 'settings'} onClose={close('settings')}>
        {(isOpen) => <KelumiSidebar isOpen={isOpen} onClose={close('settings')} />}
      </OverlaySlot>
    </>
  );
}
