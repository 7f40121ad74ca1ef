import { StatusStoriesBar } from '#/client/stories/index.ts';
import { notify } from '#/services/lib/index.ts';
import { setViewingStories } from '#/services/state/navigation.ts';
import { openUploadWizard } from '#/services/state/overlays.ts';
import { openTip } from '#/services/state/tip.ts';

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
