/*
 * Filters the notifications by tab, then splits them into highlights and older ones with a link to
 * the user's own profile in between. Opening a row turns its item into a route and hands that to
 * the parent, which does the navigating. The chosen tab and the expanded state live here, so they
 * last as long as this component stays mounted.
 */
import { CircleCheck } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { FollowButton } from '#/client/common/FollowButton.tsx';
import { Button, IconDisc, type Tab, Tabs } from '#/client/kit/index.ts';
import { formatHandle, notify } from '#/services/lib/index.ts';
import { actingCreator } from '#/services/state/actingCreator.ts';
import type { NotificationItem } from '#/services/state/notifications.ts';
import type { NotificationType } from '#/shared/wire/notifications.ts';
import { NotificationRow } from './NotificationRow.tsx';
import { type NotificationRoute, routeNotification } from './routeNotification.ts';

/**
 * The button to show more appears from the fifth older item on. With exactly four, all are already
 * visible.
 */
const COLLAPSED_OLDER_COUNT = 4;
const OFFICIAL_HANDLE = 'kelumi';

type TabName = 'all' | 'activities' | 'mentions';

const TABS: Tab<TabName>[] = [
  { value: 'all', label: 'All' },
  { value: 'activities', label: 'Activities' },
  { value: 'mentions', label: 'Mentions' },
];

/**
 * There is no entry for `all`, and the filter takes a missing entry to mean that every type is
 * shown. Comments belong to both of the other tabs.
 */
const TYPES: Partial<Record<TabName, NotificationType[]>> = {
  activities: ['like', 'comment', 'tip', 'follow'],
  mentions: ['comment', 'message'],
};

interface SectionsProps {
  items: NotificationItem[];
  /** Shown under the tabs when there are no notifications at all. */
  emptyState: ReactNode;
  onNavigate(route: NotificationRoute): void;
}

export function NotificationSections({ items, emptyState, onNavigate }: SectionsProps) {
  const currentUser = actingCreator();
  const [tab, setTab] = useState<TabName>('all');
  // Only ever set to true, and shared by the tabs: once expanded, the older list stays so after a
  // change of tab.
  const [isExpanded, setExpanded] = useState(false);
  const shown = items.filter(({ type }) => TYPES[tab]?.includes(type) ?? true);
  const highlights = shown.filter(({ section }) => section === 'featured');
  const older = shown.filter(({ section }) => section === 'earlier');

  // Gives follow notifications with a known actor a follow button. The null for others matters,
  // because a row shows its thumbnail only when it has no action. Only highlights call this, so an
  // older follow has no button.
  const actionOf = ({ type, actorId, actorName, actorUsername }: NotificationItem): ReactNode => {
    if (type !== 'follow' || !actorId) return null;
    const showToast = (isFollowing: boolean) =>
      notify(`${isFollowing ? 'Following' : 'Unfollowed'} ${formatHandle(actorUsername)}`, 'success', { subject: 'follow' });
    return <FollowButton accountId={actorId} name={actorName} onToggle={showToast} failure="Could not update follow." />;
  };

  // `||` rather than `??`, so that an empty username falls back as well.
  const handle = currentUser.username || OFFICIAL_HANDLE;
  const openActivity = () => {
    notify(`Opening activity feed for ${formatHandle(handle)}`, 'success', { isOpening: true });
    onNavigate({ to: 'profile', creator: currentUser });
  };

  const sections = (
    <>
      {highlights.length > 0 && (
        <Section title="Highlights">
          {highlights.map((item) => (
            <NotificationRow key={item.id} item={item} onOpen={() => onNavigate(routeNotification(item))} action={actionOf(item)} />
          ))}
        </Section>
      )}

      <div className="surface mt-5 flex items-center gap-3 p-3">
        <IconDisc icon={CircleCheck} variant="success" />
        <div className="min-w-0">
          <p className="font-bold text-white">You're all caught up</p>
          <button type="button" onClick={openActivity} className="touch-target text-left text-sm wrap-anywhere font-semibold text-amber">
            See new activity for {handle}
          </button>
        </div>
      </div>

      {older.length > 0 && (
        <Section title="Last 30 days">
          {older.slice(0, isExpanded ? undefined : COLLAPSED_OLDER_COUNT).map((item) => (
            <NotificationRow key={item.id} item={item} onOpen={() => onNavigate(routeNotification(item))} />
          ))}
        </Section>
      )}
      {older.length > COLLAPSED_OLDER_COUNT && !isExpanded && (
        <Button fullWidth onClick={() => setExpanded(true)} className="mt-3">
          Show more
        </Button>
      )}
    </>
  );
  // Tests the unfiltered items: a tab without matches still shows the card between the sections,
  // and the empty state appears only if there are no notifications in any tab.
  return (
    <Tabs<TabName> label="Notifications" tabs={TABS} value={tab} onChange={setTab}>
      {items.length > 0 ? sections : emptyState}
    </Tabs>
  );
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section aria-label={title} className="mt-5">
      <h3 className="mb-1 text-lg font-extrabold text-white">{title}</h3>
      <ul>{children}</ul>
    </section>
  );
}
