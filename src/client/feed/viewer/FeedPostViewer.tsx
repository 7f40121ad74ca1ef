import { useEffect, useState } from 'react';
import { FullScreen } from '#/client/kit/index.ts';
import { expandedLightVideo, VIEWER_ID } from '../card/handoff.ts';
import type { FeedPostViewerProps } from '../types.ts';
import { ImageView } from './ImageView.tsx';
import { LightVideoPage } from './LightVideoPage.tsx';
import { PortraitVideoView } from './PortraitVideoView.tsx';
import { viewerMode } from './viewerMode.ts';

/** What outlives a closing. */
export interface ViewerMemory {
  replyText: string;
  isCaptionExpanded: boolean;
  isMuted: boolean;
  areControlsShown: boolean;
}

export interface ViewerPartProps {
  viewer: FeedPostViewerProps;
  memory: ViewerMemory;
  remember(change: Partial<ViewerMemory> | ((memory: ViewerMemory) => Partial<ViewerMemory>)): void;
}

/** A post over the whole screen, in the way that suits what it shows. */
export default function FeedPostViewer(viewer: FeedPostViewerProps) {
  const { open, onClose, post, mediaIndex, mediaBoxRatio } = viewer;
  const mode = viewerMode(post, mediaIndex, mediaBoxRatio);
  const [memory, setMemory] = useState<ViewerMemory>({ replyText: '', isCaptionExpanded: false, isMuted: false, areControlsShown: true });
  const remember: ViewerPartProps['remember'] = (change) =>
    setMemory((now) => ({ ...now, ...(typeof change === 'function' ? change(now) : change) }));

  const [isExpanded, setIsExpanded] = useState(false);
  useEffect(() => {
    if (!isExpanded) return;
    expandedLightVideo.send(true);
    return () => expandedLightVideo.send(false);
  }, [isExpanded]);

  const part = { viewer, memory, remember };
  return (
    <FullScreen open={open} onClose={isExpanded ? () => setIsExpanded(false) : onClose} title={`Post by ${post.creator.name}`} bare>
      <div id={VIEWER_ID} className="h-full">
        {mode === 'light' && <LightVideoPage key={mediaIndex} {...part} isExpanded={isExpanded} onExpand={setIsExpanded} />}
        {mode === 'portrait' && <PortraitVideoView key={mediaIndex} {...part} />}
        {mode === 'image' && <ImageView {...part} />}
      </div>
    </FullScreen>
  );
}
