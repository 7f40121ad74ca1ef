/*
 * Shows the page of the selected tab below a row of chips that stays in view while the page
 * scrolls. The parent owns the tab: a choice goes out through `onSelectTab` and comes back as a
 * prop, from which `Content` picks the page. The panel reads the `faq` store just to notice a
 * change of page inside the help centre.
 */
import { useLayoutEffect, useRef } from 'react';
import { Chips } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { AboutTab } from './aboutTabs.ts';
import { COPYRIGHT } from './documents/copyright.ts';
import { GUIDELINES } from './documents/guidelines.ts';
import { LicensesPage } from './documents/LicensesPage.tsx';
import { PolicyDocument } from './documents/PolicyDocument.tsx';
import { PRIVACY } from './documents/privacy.ts';
import { TERMS } from './documents/terms.ts';
import { faq } from './faq/faq.ts';
import { HelpCentre } from './faq/HelpCentre.tsx';

const TABS: { value: AboutTab; label: string }[] = [
  { value: 'faq', label: 'Help Center & FAQ' },
  { value: 'guidelines', label: 'Guidelines' },
  { value: 'terms', label: 'Terms' },
  { value: 'privacy', label: 'Privacy' },
  { value: 'copyright', label: 'Copyright' },
  { value: 'licenses', label: 'Open Source Licenses' },
];

const POLICIES = { guidelines: GUIDELINES, terms: TERMS, privacy: PRIVACY, copyright: COPYRIGHT };

function Content({ tab }: { tab: AboutTab }) {
  if (tab === 'faq') return <HelpCentre />;
  if (tab === 'licenses') return <LicensesPage />;
  // The two returns above leave the four tabs that are keys of `POLICIES`. A new tab without an
  // entry there is a type error here.
  return <PolicyDocument policy={POLICIES[tab]} />;
}

interface AboutPanelProps {
  tab: AboutTab;
  onSelectTab(tab: AboutTab): void;
}

/** The help centre and the policies, one tab each. */
export default function AboutPanel({ tab, onSelectTab }: AboutPanelProps) {
  // Stays 'search' while the text grows from "a" to "ab", so the panel does not jump to its top at
  // every letter.
  const helpPage = useStore(faq, ({ faqSearchText, faqCategory }) => (faqSearchText ? 'search' : faqCategory));
  const panel = useRef<HTMLDivElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new page starts at its top
  useLayoutEffect(() => void panel.current?.parentElement?.scrollTo(0, 0), [tab, helpPage]);

  function select(next: AboutTab): void {
    // The store lives outside the component and would otherwise keep its search text and category
    // while another tab is shown.
    faq.reset();
    onSelectTab(next);
  }

  return (
    <div ref={panel}>
      <div className="sticky top-0 z-10 -mx-5 bg-ground pb-3">
        <Chips label="Help and policies" options={TABS} value={tab} onChange={select} className="px-5 py-1" />
      </div>
      <Content tab={tab} />
    </div>
  );
}
