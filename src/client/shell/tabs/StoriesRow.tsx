import { notify } from '#/client/kit/index.ts';
import { StatusStoriesBar } from '#/client/stories/StatusStoriesBar.tsx';
import { openTip } from '../stores/money.ts';
import { setViewingStories } from '../stores/navigation.ts';
import { openUploadWizard } from '../stores/overlays.ts';

/** Nothing brings stories yet: until then the row offers to create something. */
export function StoriesRow() {
  return (
    <StatusStoriesBar
      onAddToast={notify}
      onCreateClick={() => openUploadWizard()}
      onViewingChange={setViewingStories}
      onTipClick={(creator) => openTip(creator)}
    />
  );
}
