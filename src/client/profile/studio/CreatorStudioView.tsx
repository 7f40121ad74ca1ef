/*
 * Shows a full-screen workspace with a header, four tabs and one store shared by their screens.
 * The selected tab picks a component from `SCREENS`, which receives the store, so what a screen
 * writes there is still present after moving to another tab and back. Back and Close both call
 * `onClose`, while the bell and profile buttons only announce a message.
 */
import { Bell, ChevronLeft, User, X } from 'lucide-react';
import { useState } from 'react';
import { DemoNote, FullScreen, IconButton, type Tab, Tabs } from '#/client/kit/index.ts';
import { CoachTab } from './CoachTab.tsx';
import { GrowthTab } from './GrowthTab.tsx';
import { OverviewTab } from './OverviewTab.tsx';
import { RewriterTab } from './RewriterTab.tsx';
import { announce, createStudio } from './studio.ts';

/**
 * The keys are the tab values, and `StudioTab` is derived from them. All screens are rendered
 * through one element, so each must accept the `studio` prop.
 */
const SCREENS = { overview: OverviewTab, coach: CoachTab, comments: RewriterTab, growth: GrowthTab };
export type StudioTab = keyof typeof SCREENS;

/**
 * Sets the order and labels of the tabs. The type rejects a value that `SCREENS` lacks but does
 * not report a missing one, so a new screen needs an entry here too.
 */
const TABS: Tab<StudioTab>[] = [
  { value: 'overview', label: 'Analytics Overview' },
  { value: 'coach', label: 'AI Creator Coach' },
  { value: 'comments', label: 'Comment Rewriter' },
  { value: 'growth', label: 'Growth Goals' },
];

/** The creator workspace, on built-in data. Mount it while open: every visit starts afresh. */
export default function CreatorStudioView({ initialTab, onClose }: { initialTab: StudioTab; onClose(): void }) {
  // `createStudio` is passed rather than called, so React runs it for the first render and later
  // renders keep the same store.
  const [studio] = useState(createStudio);
  // `initialTab` counts only on mount; a later change of the prop does not move an open view.
  const [tab, setTab] = useState(initialTab);
  // The capital letter matters, since JSX takes a lowercase name for an HTML element. A new tab
  // means a new component type, so React unmounts the previous screen and drops its local state.
  const Screen = SCREENS[tab];
  return (
    <FullScreen open onClose={onClose} title="Creator Studio" bare glow>
      <div className="flex h-full flex-col">
        <header className="flex shrink-0 items-center px-3 pt-[calc(env(safe-area-inset-top)+0.5rem)]">
          <IconButton label="Back" icon={ChevronLeft} onClick={onClose} />
          <p aria-hidden className="min-w-0 flex-1 truncate text-lg font-extrabold text-white">
            <span className="text-amber">✦</span> Creator Studio
          </p>
          <IconButton label="Studio updates" icon={Bell} count={3} onClick={() => announce('You have 3 new studio analytics updates 🔔')} />
          <IconButton label="Profile options" icon={User} onClick={() => announce('Navigating to profile options...')} />
          <IconButton label="Close" icon={X} onClick={onClose} />
        </header>
        <Tabs<StudioTab>
          label="Studio sections"
          tabs={TABS}
          value={tab}
          onChange={setTab}
          className="grid min-h-0 flex-1 grid-cols-1 grid-rows-[auto_minmax(0,1fr)] [&_[role=tab]]:px-2 [&_[role=tab]]:whitespace-normal"
        >
          <div className="flex h-full flex-col gap-4 overflow-y-auto overscroll-contain px-4 pt-3 pb-[calc(env(safe-area-inset-bottom)+1rem)]">
            <DemoNote>Demonstration: sample figures and scripted replies.</DemoNote>
            <Screen studio={studio} />
          </div>
        </Tabs>
      </div>
    </FullScreen>
  );
}
