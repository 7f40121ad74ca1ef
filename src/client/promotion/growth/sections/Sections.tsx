/*
 * Lets the user pick a dashboard section and renders its component with the shared growth store.
 * The choice lives in the store, so code elsewhere can change it too. The jumps counter asks for
 * the section to be brought into view, separately from which section is chosen.
 */
import { type ComponentType, useEffect, useRef } from 'react';
import { cx, Select } from '#/client/kit/index.ts';
import { prefersReducedMotion, useStore } from '#/services/lib/index.ts';
import { AdminSection } from '../admin/AdminSection.tsx';
import { loadGrowthApplications } from '../admin/applications.ts';
import type { Growth, Section } from '../growth.ts';
import { PartnerSection } from '../partner/PartnerSection.tsx';
import { EarningsSection } from './EarningsSection.tsx';
import { LinksSection } from './LinksSection.tsx';
import { MaterialsSection } from './MaterialsSection.tsx';
import { OverviewSection } from './OverviewSection.tsx';
import { PayoutsSection } from './PayoutsSection.tsx';

/**
 * The order here is the order of the options. Content is capitalised so that JSX treats it as a
 * component.
 */
const SECTIONS: { value: Section; label: string; Content: ComponentType<{ growth: Growth }> }[] = [
  { value: 'overview', label: 'Overview', Content: OverviewSection },
  { value: 'links', label: 'My links', Content: LinksSection },
  { value: 'materials', label: 'Campaign materials', Content: MaterialsSection },
  { value: 'earnings', label: 'Earnings', Content: EarningsSection },
  { value: 'payouts', label: 'Payouts', Content: PayoutsSection },
  { value: 'partner', label: 'Growth Partner', Content: PartnerSection },
  { value: 'admin', label: 'Administration', Content: AdminSection },
];

export function Sections({ growth }: { growth: Growth }) {
  // Access has to be exactly true, so a missing or merely truthy value does not offer the
  // administration section.
  const { section, jumps, isAdmin, hasError } = useStore(growth, (state) => ({
    section: state.section,
    jumps: state.jumps,
    isAdmin: state.dashboard.adminAccess === true,
    hasError: state.error !== '',
  }));
  const container = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // Zero means that no jump has been requested, so the first render neither takes the focus nor
    // scrolls.
    if (jumps === 0) return;
    // Focusing would normally scroll at once and spoil the smooth scroll that follows. The
    // container can take the focus only because of its tabIndex of -1.
    container.current?.focus({ preventScroll: true });
    container.current?.scrollIntoView({ behavior: prefersReducedMotion() ? 'instant' : 'smooth' });
  }, [jumps]);

  // Leaves jumps alone, so choosing from the list keeps the focus on the select.
  function select(next: Section): void {
    growth.set({ section: next });
    // The applications are requested each time this option is chosen, and the section is shown
    // without waiting for them.
    if (next === 'admin') loadGrowthApplications(growth);
  }

  const offered = SECTIONS.filter(({ value }) => value !== 'admin' || isAdmin);
  // A reload can withdraw the administrator's access.
  const shown = section === 'admin' && !isAdmin ? 'overview' : section;
  // Searched among the offered sections, so the administration component cannot be rendered
  // without access.
  const Content = offered.find(({ value }) => value === shown)?.Content;
  return (
    // With an error, the scroll position leaves room for its banner.
    <div ref={container} tabIndex={-1} className={cx('flex flex-col gap-3 pt-2 outline-none', hasError && 'scroll-mt-16')}>
      <Select label="Dashboard section" options={offered} value={shown} onChange={select} />
      {Content && <Content growth={growth} />}
    </div>
  );
}
