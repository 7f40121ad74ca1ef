/*
 * Lays out the page for a landscape video: a sticky header, the player, then the author, caption,
 * view count and comments. The props go on to the player unchanged, and the page itself reads
 * `isExpanded` just to hide what lies below the player. The header stays rendered in both modes,
 * because the expanded player is positioned over it with a higher z-index (20 against 10).
 */
import { ArrowLeft, Download, X } from 'lucide-react';
import { IconButton, LazyBoundary, loadFailure, onDemand, Spinner } from '#/client/kit/index.ts';
import { CardMenuButton } from '../card/CardMenuButton.tsx';
import { countViews, formatEngagement } from '../card/labels.ts';
import { LightVideo } from './LightVideo.tsx';
import type { LightVideoProps } from './types.ts';
import { ViewerAuthor } from './ViewerAuthor.tsx';
import { viewerHandlers } from './viewerHandlers.ts';

/**
 * The dynamic import lets the comments code load separately from the page. While it loads, the
 * `LazyBoundary` below shows a spinner in its place, and a failed load shows `loadFailure` there,
 * so the player and the post text stay usable.
 */
const CommentsDrawer = onDemand(() => import('../comments/CommentsDrawer.tsx'));

/** A landscape video with the post and its comments below. */
export function LightVideoPage(props: LightVideoProps) {
  const { viewer, isExpanded } = props;
  const { post, onClose, menu } = viewer;
  return (
    <>
      <header className="sticky top-0 z-10 flex items-center bg-ground/90 px-2 pt-[calc(env(safe-area-inset-top)+4px)] pb-1 backdrop-blur-xl">
        <IconButton label="Back" icon={ArrowLeft} onClick={onClose} />
        <h2 className="ml-1 flex-1 text-lg font-extrabold text-white">Post</h2>
        <IconButton label="Save Video" icon={Download} iconSize={20} onClick={viewerHandlers(viewer).saveMedia} />
        <CardMenuButton menu={menu} label="Options" />
        <IconButton label="Close" icon={X} onClick={onClose} />
      </header>
      <LightVideo {...props} />
      {/* Hidden rather than unmounted, so that a comment draft survives. */}
      <div hidden={isExpanded} className="px-4 pt-3">
        <ViewerAuthor viewer={viewer} followedText="Following creator">
          <CardMenuButton menu={menu} label="Options" variant="faint" className="-mr-2 -ml-2" />
        </ViewerAuthor>
        {post.caption && (
          <p dir="auto" className="mt-2 whitespace-pre-line text-soft">
            {post.caption}
          </p>
        )}
        <p className="mt-1 mb-3 text-sm text-muted">
          {post.location && (
            <>
              <bdi>{post.location}</bdi> ·{' '}
            </>
          )}
          {post.timestamp} · <b className="text-white">{formatEngagement(countViews(post.viewsCount))}</b> Views
        </p>
      </div>
      <div hidden={isExpanded}>
        <LazyBoundary
          fallback={<Spinner label="Loading comments" className="mx-auto my-8 block! text-muted" />}
          errorFallback={loadFailure}
        >
          <CommentsDrawer inline post={post} />
        </LazyBoundary>
      </div>
    </>
  );
}
