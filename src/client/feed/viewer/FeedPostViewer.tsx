import { useEffect, useState } from 'react';
import { FullScreen, useBackGesture } from '#/client/kit/index.ts';
import { expandedLightVideo } from '../card/handoff.ts';
import { ImageView } from './ImageView.tsx';
import { LightVideoPage } from './LightVideoPage.tsx';
import { PortraitVideoView } from './PortraitVideoView.tsx';
import type { FeedPostViewerProps, ViewerState, ViewProps } from './types.ts';
import { viewerMode } from './viewerMode.ts';

/** Shows a post full screen, in the view that `viewerMode` chooses. */
export default function FeedPostViewer(viewer: FeedPostViewerProps) {
  const { open, onClose, post, mediaIndex, mediaBoxRatio } = viewer;
  const mode = viewerMode(post, mediaIndex, mediaBoxRatio);
  const [state, setState] = useState<ViewerState>({ replyText: '', isCaptionExpanded: false, isMuted: false, areControlsShown: true });
  const update: ViewProps['update'] = (change) =>
    setState((current) => ({ ...current, ...(typeof change === 'function' ? change(current) : change) }));

  const [isExpanded, setIsExpanded] = useState(false);
  const collapse = () => setIsExpanded(false);
  useBackGesture(open && isExpanded, collapse);
  useEffect(() => {
    if (!isExpanded) return;
    expandedLightVideo.send(true);
    return () => expandedLightVideo.send(false);
  }, [isExpanded]);

  const view = { viewer, state, update };
  return (
    <FullScreen open={open} onClose={isExpanded ? collapse : onClose} title={`Post by ${post.creator.name}`} bare fullWidth={isExpanded}>
      <div className="relative h-full">
        {mode === 'light' && <LightVideoPage key={mediaIndex} {...view} isExpanded={isExpanded} onExpand={setIsExpanded} />}
        {mode === 'portrait' && <PortraitVideoView key={mediaIndex} {...view} />}
        {mode === 'image' && <ImageView {...view} />}
      </div>
    </FullScreen>
  );
}
