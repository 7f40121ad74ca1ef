import type { PanelProps } from '#/client/common/settingsPanel.ts';
import { NotHereYet } from '#/client/kit/index.ts';

export default function ContentPreferencesPanel(_props: PanelProps) {
  return <NotHereYet area="The content page" />;
}
