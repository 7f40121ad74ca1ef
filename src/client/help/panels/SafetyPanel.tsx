import type { PanelProps } from '#/client/common/settingsPanel.ts';
import { NotHereYet } from '#/client/kit/index.ts';

export default function SafetyPanel(_props: PanelProps) {
  return <NotHereYet area="The safety page" />;
}
