/*
 * Describes the drawer's menu as plain data: sections of entries, each with an icon, a label and
 * an action. An action is a value that the code drawing the menu has to interpret: a change to the
 * drawer's view, a callback that leaves the drawer, or the update check. Small builders make the
 * view changes, so the entries name little more than a target and the notice to show. The sections
 * are built by a function because the wallet notice contains the current balance.
 */
import {
  Accessibility,
  Ban,
  Bookmark,
  BookOpen,
  Bot,
  ChartColumn,
  CircleHelp,
  Code,
  Copyright,
  CreditCard,
  Crown,
  Download,
  EyeOff,
  FileLock,
  FileText,
  Flag,
  Gamepad2,
  History,
  KeyRound,
  Languages,
  Lock,
  Megaphone,
  MessageSquareText,
  MonitorSmartphone,
  RefreshCw,
  Share2,
  ShieldCheck,
  UserPen,
  Users,
  Wallet,
} from 'lucide-react';
import type { AboutTab } from '#/client/help/index.ts';
import type { Icon } from '#/client/kit/index.ts';
import { KELUMI_VERSION } from '#/services/device/appVersion.ts';
import { formatNaira, type ToastKind } from '#/services/lib/index.ts';
import { openTab } from '#/services/state/navigation.ts';
import { openShareApp } from '#/services/state/overlays.ts';
import type { StudioTab } from '../studio/CreatorStudioView.tsx';
import type { DrawerView, PanelId } from './drawer.ts';

/**
 * Tell the variants apart by the string 'updates' first, then by whether the object has a view or
 * a leave property. The view is partial: each builder sets the fields its target needs and leaves
 * the others out.
 */
export type MenuAction =
  | { view: Partial<DrawerView>; notice?: string; kind?: ToastKind }
  /** Runs after the drawer has been closed. */
  | { leave(): void }
  | 'updates';

/**
 * Several entries may lead to the same panel, as both 'Account & Security' and 'Login Devices'
 * open devices, so the panel id cannot serve as an entry's key.
 */
export interface MenuEntry {
  icon: Icon;
  label: string;
  action: MenuAction;
  hint?: string;
  badge?: string;
  /** Quiet text at the end of the row. */
  value?: string;
  /**
   * Set on the update entry, the one row here that carries an id of its own.
   */
  id?: string;
}

/**
 * The block key is present even when no block is given. Spreading this view over an earlier one
 * therefore clears the old block: after 'Download Preferences' has set one, 'Language' opens the
 * same panel with block undefined. A block has to equal the title of a PanelBlock in the target
 * panel, as 'Device Auth Security' does in the login devices, so rename both together.
 */
const panel = (activePanel: PanelId, notice?: string, { kind, block }: { kind?: ToastKind; block?: string } = {}): MenuAction => ({
  view: { activePanel, block },
  notice,
  kind,
});
/**
 * Every document shares the one about panel, and the tab decides which of them is shown. The
 * notice is required here, while panel() lets an entry go without one, as 'Accessibility' does.
 */
const about = (aboutTab: AboutTab, notice: string): MenuAction => ({ view: { activePanel: 'about', aboutTab }, notice });
/**
 * The studio is not a PanelId, so panel() cannot build this view. The tab is passed on as the
 * studio's initial tab; changing it later in an open studio depends on the studio itself.
 */
const studio = (studioTab: StudioTab, notice: string, kind?: ToastKind): MenuAction => ({
  view: { activePanel: 'creator_studio', studioTab },
  notice,
  kind,
});

/**
 * Exported as a constant so that the same action, with its notice and gold style, can be used
 * outside the menu's own entry.
 */
export const OPEN_SUBSCRIPTIONS = panel('premium_plan', 'Opening Kelumi Subscriptions...', { kind: 'gold' });

/** The menu's entries by section title, in display order. */
export const menuSections = (balance: number): Record<string, MenuEntry[]> => ({
  Subscriptions: [{ icon: Crown, label: 'Kelumi Subscriptions', action: OPEN_SUBSCRIPTIONS }],
  Account: [
    { icon: UserPen, label: 'Edit Profile', action: panel('account', 'Opening profile editor...') },
    { icon: KeyRound, label: 'Account & Security', action: panel('devices', 'Opening account credentials & active sessions...') },
    { icon: Lock, label: 'Privacy', action: panel('privacy', 'Opening privacy preferences...') },
    {
      icon: MonitorSmartphone,
      label: 'Login Devices',
      action: panel('devices', 'Listing active login devices...', { block: 'Device Auth Security' }),
    },
    { icon: Ban, label: 'Blocked Accounts', action: panel('blocked', 'Opening blocked accounts manager...') },
    { icon: Users, label: 'Switch Accounts', action: panel('switch_accounts', 'Opening identity profiles switcher...') },
  ],
  'Wallet & Earnings': [
    { icon: Wallet, label: 'Wallet & Balances', action: panel('wallet_hub', `Available Wallet Balance: ${formatNaira(balance)}`) },
    {
      icon: CreditCard,
      label: 'Payment Methods & Tax',
      badge: 'Report',
      action: panel('wallet_hub', 'Opening payment settings & tax summary...'),
    },
  ],
  'Creator Studio': [
    { icon: ChartColumn, label: 'Creator Dashboard', action: studio('overview', 'Opening Creator Studio dashboard...') },
    { icon: Bot, label: 'AI Creator Coach', action: studio('coach', 'Consulting with AI Creator Coach...', 'gold') },
    { icon: MessageSquareText, label: 'AI Comment Assistant', action: studio('comments', 'Opening AI Comment assistant...') },
  ],
  'Games & Arcades': [
    {
      icon: Gamepad2,
      label: 'Zovod Ivodozuzoz',
      hint: '3D Pursuit to Safety',
      badge: 'Play 3D',
      action: { leave: () => openTab('games') },
    },
  ],
  Content: [
    {
      icon: EyeOff,
      label: 'Hidden Posts & Words',
      action: panel('content_prefs', 'Opening muted words editor...', { block: 'Hidden Words (Mute feed posts)' }),
    },
    {
      icon: Download,
      label: 'Download Preferences',
      action: panel('content_prefs', 'Opening download settings...', { block: 'Network & Reel Video Quality' }),
    },
    { icon: Languages, label: 'Language', action: panel('content_prefs', 'Opening language selection...') },
  ],
  Settings: [{ icon: Accessibility, label: 'Accessibility', action: panel('accessibility') }],
  Community: [
    { icon: Bookmark, label: 'Saved Posts & Bookmarks', action: panel('community', 'Viewing saved posts ledger...') },
    { icon: History, label: 'Watch History', action: panel('community', 'Opening watch history logs...') },
    { icon: Share2, label: 'Share Kelumi', action: { leave: openShareApp } },
  ],
  Safety: [
    {
      icon: Flag,
      label: 'Report Problem & Scam',
      action: panel('safety_help', 'Opening report log ticket...', { block: 'Log Support / Bug Ticket' }),
    },
    { icon: ShieldCheck, label: 'Safety Center', action: panel('safety_help', 'Opening safety & security documentation...') },
  ],
  Business: [{ icon: Megaphone, label: 'Advertise on Kelumi', badge: 'Ads', action: { leave: () => openTab('ads') } }],
  About: [
    { icon: CircleHelp, label: 'Help Center & FAQs', action: about('faq', 'Opening Help Center...') },
    { icon: BookOpen, label: 'Community Guidelines', action: about('guidelines', 'Opening Community Guidelines...') },
    { icon: FileText, label: 'Terms of Service', action: about('terms', 'Opening Terms of Service...') },
    { icon: FileLock, label: 'Privacy Policy', action: about('privacy', 'Opening Privacy Policy...') },
    { icon: Copyright, label: 'Copyright Policy', action: about('copyright', 'Opening copyright policies...') },
    { icon: Code, label: 'Open Source Licenses', action: about('licenses', 'Opening open source licenses...') },
    { icon: RefreshCw, label: 'Check for Updates', value: `v${KELUMI_VERSION}`, id: 'sidebar-check-updates-btn', action: 'updates' },
  ],
});
