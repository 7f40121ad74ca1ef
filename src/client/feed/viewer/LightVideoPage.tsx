import { ArrowLeft, Download, Ellipsis, X } from 'lucide-react';
import { Suspense } from 'react';
import { IconButton, onDemand, Spinner } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { countViews, formatEngagement } from '../card/labels.ts';
import type { ViewerPartProps } from './FeedPostViewer.tsx';
import { LightVideo } from './LightVideo.tsx';
import { ViewerAuthor } from './ViewerAuthor.tsx';
import { viewerHandlers } from './viewerHandlers.ts';

const CommentsDrawer = onDemand(() => import('../comments/CommentsDrawer.tsx'));

export interface LightVideoProps extends ViewerPartProps {
  /** The clip lies across the whole screen. */
  isExpanded: boolean;
  onExpand(isExpanded: boolean): void;
}

/** A wide clip with the post and its comments below. */
export function LightVideoPage(props: LightVideoProps) {
  const { viewer, isExpanded } = props;
  const { post, onClose, onAddToast, onTipClick } = viewer;
  return (
    <>
      <header className="sticky top-0 z-10 flex items-center bg-ground/90 px-2 pt-[calc(env(safe-area-inset-top)+4px)] pb-1 backdrop-blur-xl">
        <IconButton label="Back" icon={ArrowLeft} onClick={onClose} />
        <h2 className="ml-1 flex-1 text-lg font-extrabold text-white">Post</h2>
        <IconButton label="Save Video" icon={Download} iconSize={20} onClick={viewerHandlers(viewer).saveMedia} />
        <IconButton label="Options" icon={Ellipsis} onClick={() => onAddToast('Post options', 'info')} />
        <IconButton label="Close" icon={X} onClick={onClose} />
      </header>
      <LightVideo {...props} />
      {/* It stays, with what somebody is writing there. */}
      <div hidden={isExpanded} className="px-4 pt-3">
        <ViewerAuthor viewer={viewer} followed="Following creator">
          <IconButton
            label="Options"
            icon={Ellipsis}
            variant="faint"
            onClick={() => onAddToast('Options', 'info')}
            className="-mr-2 -ml-2"
          />
        </ViewerAuthor>
        {post.caption && <p className="mt-3 whitespace-pre-line text-soft">{post.caption}</p>}
        {post.location && <p className="mt-1 text-sm text-muted">{post.location}</p>}
        <p className="mt-2 mb-3 text-sm text-muted">
          {post.timestamp} · <b className="text-white">{formatEngagement(countViews(post.viewsCount))}</b> Views
        </p>
      </div>
      <div hidden={isExpanded}>
        <Suspense fallback={<Spinner label="Loading comments" className="mx-auto my-8 block text-muted" />}>
          <CommentsDrawer
            inline
            post={post}
            viewerUserId={currentUserId()}
            onClose={() => undefined}
            onAddToast={onAddToast}
            onTipClick={(creator) => onTipClick(creator, post)}
          />
        </Suspense>
      </div>
    </>
  );
}
