import { NotHereYet } from '#/client/kit/index.ts';
import type { AboutTab } from './aboutTabs.ts';

interface AboutPanelProps {
  tab: AboutTab;
  onSelectTab(tab: AboutTab): void;
}

export default function AboutPanel(_props: AboutPanelProps) {
  return <NotHereYet area="The help centre" />;
}
