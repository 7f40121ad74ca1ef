/*
 * Holds the state of the settings drawer and turns each `MenuAction` into an effect. Choices from
 * the menu, the sign-in button and the version line all pass through `select`, which opens the
 * update dialog, leaves the drawer or switches the panel view. `PanelFrame` shows the current view
 * inside the drawer, while the update dialog is a sibling of the drawer with its own open state.
 */
import './settings.css';
import { LogIn } from 'lucide-react';
import { useEffect, useState } from 'react';
import { announce, resetPanels } from '#/client/common/settingsPanel.ts';
import { Button, OverlaySlot, onDemand, SideDrawer, Switch } from '#/client/kit/index.ts';
import { useAuthState } from '#/services/auth/index.ts';
import { KELUMI_VERSION } from '#/services/device/appVersion.ts';
import { notify } from '#/services/lib/index.ts';
import { openOnboarding } from '#/services/state/onboarding.ts';
import { DrawerMenu } from './DrawerMenu.tsx';
import { initialView } from './drawer.ts';
import { LogOutButton } from './LogOutButton.tsx';
import type { MenuAction } from './menu.ts';
import { PanelFrame } from './PanelFrame.tsx';

const CheckForUpdatesModal = onDemand(() => import('./CheckForUpdatesModal.tsx'));

interface KelumiSidebarProps {
  isOpen: boolean;
  onClose(): void;
}

/** The settings drawer. Keep it mounted while closed: it reopens on the same panel, with the same theme and input. */
export default function KelumiSidebar({ isOpen, onClose }: KelumiSidebarProps) {
  const { isAuthenticated } = useAuthState();
  // The function form reads the address's query once, at mount. Later changes to the query do not
  // move the drawer to another panel.
  const [view, setView] = useState(() => initialView(window.location.search));
  const [isDark, setDark] = useState(true);
  const [areUpdatesOpen, setUpdatesOpen] = useState(false);
  // The effect does nothing on mount: it returns `resetPanels` as its cleanup, which runs when the
  // sidebar unmounts. Closing the drawer does not trigger it.
  useEffect(() => resetPanels, []);

  const themeClassName = isDark ? undefined : 'settings-light';
  // Going back changes `activePanel` alone, so the other choices in the view, such as the About
  // tab, are still there when a panel is reopened.
  const showMenu = () => setView((current) => ({ ...current, activePanel: 'none' }));
  const closeUpdates = () => setUpdatesOpen(false);

  // Carries out one menu action, which is the text `updates`, an object with `leave`, or an object
  // with a `view` and perhaps a notice.
  function select(action: MenuAction): void {
    // The text must be ruled out first, because the `in` operator throws when its right side is a
    // string.
    if (action === 'updates') setUpdatesOpen(true);
    else if ('leave' in action) {
      // The drawer is asked to close before the destination opens, so it does not stay over the
      // new screen.
      onClose();
      action.leave();
    } else {
      // The action's fields are laid over the current view, and fields it does not name keep their
      // values.
      setView({ ...view, ...action.view });
      if (action.notice) notify(action.notice, action.kind, { subject: 'settings', isOpening: true });
    }
  }

  // The theme is local state that reaches the drawer and its panels as a class name, so nothing is
  // stored and a remount starts dark again.
  function switchTheme(toDark: boolean): void {
    setDark(toDark);
    announce(`Switched to ${toDark ? 'Dark' : 'Light'} theme! 🎨`);
  }

  return (
    <>
      <SideDrawer open={isOpen} onClose={onClose} title="Settings" closeLabel="Close Sidebar" className={themeClassName}>
        <DrawerMenu onSelect={select} />
        <Switch label="Dark Mode" hint="Changes only this menu" checked={isDark} onChange={switchTheme} className="my-3" />
        {isAuthenticated ? (
          <LogOutButton onLeave={onClose} />
        ) : (
          <Button variant="accent" icon={LogIn} fullWidth onClick={() => select({ leave: openOnboarding })}>
            Sign In / Create Account
          </Button>
        )}
        <button
          type="button"
          title="Tap to check for updates"
          onClick={() => select('updates')}
          className="mt-2 h-11 w-full rounded-full text-2xs font-bold tracking-widest text-muted hover:text-white"
        >
          KELUMI APP v{KELUMI_VERSION} • CHECK UPDATES
        </button>

        <PanelFrame
          view={view}
          isDrawerOpen={isOpen}
          themeClassName={themeClassName}
          onBack={showMenu}
          onCloseDrawer={onClose}
          onSelectAboutTab={(aboutTab) => setView((current) => ({ ...current, aboutTab }))}
        />
      </SideDrawer>
      <OverlaySlot keep open={areUpdatesOpen} onClose={closeUpdates}>
        {(areOpen) => <CheckForUpdatesModal isOpen={areOpen} onClose={closeUpdates} />}
      </OverlaySlot>
    </>
  );
}
