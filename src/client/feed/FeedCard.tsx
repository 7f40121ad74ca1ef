/*
 * Shows one post as a card and holds the state that the card shares with its full viewer: the
 * current media item, its box ratio, the like and the bookmark. Because both get the same values
 * and callbacks, a change in one shows in the other. A separate replacement state decides whether
 * the card, an undo notice, a hidden-post card or nothing is rendered. The post itself leaves the
 * home feed when the component unmounts, so undoing before then only has to clear that state.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { displayCreator, isCurrentUserCreator } from '#/client/common/creatorMatch.ts';
import { LazyOverlay, OverlaySlot, onDemand } from '#/client/kit/index.ts';
import { useSignal } from '#/services/lib/index.ts';
import { useCurrentUserCard } from '#/services/state/currentUserCard.ts';
import { toggleBookmark } from '#/services/state/engagement/bookmarks.ts';
import { removePost } from '#/services/state/homeFeed.ts';
import { originalId } from '#/services/state/posts.ts';
import { type CardSheet, type HiddenState, postUnwanted } from './card/cardState.ts';
import { feedMediaHandoffs, handoffFeedMedia, resumeFeedMedia } from './card/handoff.ts';
import { chooseMediaBoxRatio, measureMedia, showsVideo } from './card/mediaRules.ts';
import { PostCard } from './card/PostCard.tsx';
import { reportUnwanted } from './card/unwantedPosts.ts';
import { useCardLike } from './card/useCardLike.ts';
import type { FeedCardProps } from './types.ts';

/**
 * These parts are loaded when first needed. Touching the card's media preloads the viewer, so it
 * can be ready by the time it opens.
 */
const FeedPostViewer = onDemand(() => import('./viewer/FeedPostViewer.tsx'));
const CardSheets = onDemand(() => import('./sheets/CardSheets.tsx'));
const HiddenCard = onDemand(() => import('./card/HiddenCard.tsx'));
const DeletedPostNotice = onDemand(() => import('#/client/common/DeletedPostNotice.tsx'));

/** One post with its viewer and sheets. */
export default function FeedCard(card: FeedCardProps) {
  const { post } = card;
  const currentUser = useCurrentUserCard();
  const creator = displayCreator(post.creator, currentUser);
  // Null shows the card. 'deleted' offers to restore the post, 'gone' renders nothing, and the
  // HiddenState values show HiddenCard.
  const [replacement, setReplacement] = useState<HiddenState | 'deleted' | 'gone' | null>(null);
  // A counter and not a flag, so that each press gives the card and the viewer a new value,
  // whether it saves or unsaves the post.
  const [bookmarkPulse, setBookmarkPulse] = useState(0);
  const [sheet, setSheet] = useState<CardSheet | null>(null);
  const [isViewerOpen, setViewerOpen] = useState(false);
  const isOwn = isCurrentUserCreator(post.creator, currentUser);
  const { like, icon, refreshIdentity } = useCardLike(card, isOwn);

  const [mediaIndex, setMediaIndex] = useState(0);
  const currentMediaUrl = post.mediaUrls[mediaIndex] ?? '';
  // Stored with its URL, so a measurement of one media item is not applied to the next after a
  // swipe.
  const [measured, setMeasured] = useState<{ url: string; ratio: 0.75 | 1 }>();
  // Until the current item has been measured, the ratio is chosen from the post's data.
  const ratio = measured?.url === currentMediaUrl ? measured.ratio : chooseMediaBoxRatio(post, mediaIndex);
  // Wraps around at both ends: with 3 items, -1 becomes 2 and 3 becomes 0. Adding the length first
  // is needed because % keeps the sign of a negative number.
  const showMediaItem = (index: number) => setMediaIndex((index + post.mediaUrls.length) % post.mediaUrls.length);

  const bookmark = () => {
    setBookmarkPulse((pulse) => pulse + 1);
    toggleBookmark(originalId(post));
  };

  const handleMediaMeasured = (width: number, height: number) => {
    const box = measureMedia(currentMediaUrl, showsVideo(post, currentMediaUrl), width, height);
    // Without a usable result from measureMedia, the previous ratio stays in use.
    if (box) setMeasured({ url: currentMediaUrl, ratio: box });
  };
  const openViewer = () => {
    // Cleared before the signal is sent, so entries from an earlier handoff are gone when this one
    // starts.
    feedMediaHandoffs.clear();
    handoffFeedMedia.send({ src: currentMediaUrl });
    setViewerOpen(true);
  };
  const closeViewer = () => {
    // The viewer shares mediaIndex, so this may be a different item from the one it was opened
    // with. The card resumes at the item shown last.
    handoffFeedMedia.send({ src: currentMediaUrl });
    setViewerOpen(false);
    resumeFeedMedia.send({ src: currentMediaUrl });
  };

  const replace = (state: typeof replacement) => {
    // The replacement takes the viewer out of the tree, so it is closed first and its media is
    // handed back.
    if (isViewerOpen) closeViewer();
    setReplacement(state);
  };
  // Waits for HiddenCard's code, so the post stays visible until its replacement can be drawn.
  const hide = (state: HiddenState) => HiddenCard.whenLoaded(() => replace(state));
  useSignal(postUnwanted, (id) => {
    if (id === post.id) hide('notInterested');
  });
  // A deleted or unwanted post stays in the list while Undo is offered. Remove it on unmount, or the next mount would show it again.
  const endUndo = useEffectEvent(() => {
    // Reported at unmount and not at the tap, so a user who brings the post back before then
    // reports nothing.
    if (replacement === 'notInterested') reportUnwanted(post.id);
    if (replacement === 'notInterested' || replacement === 'deleted' || replacement === 'gone') removePost(post.id);
  });
  // The empty list makes the cleanup run at unmount only. The effect event still sees the latest
  // replacement, where a plain closure would keep the null of the first render.
  useEffect(() => () => endUndo(), []);

  // These returns have to stay below all the hooks, which React needs in the same order on each
  // render.
  if (replacement === 'gone') return null;
  if (replacement === 'deleted') {
    return (
      <LazyOverlay silent onCancel={() => setReplacement('gone')}>
        <DeletedPostNotice postId={post.id} onRestored={() => setReplacement(null)} onExpired={() => setReplacement('gone')} />
      </LazyOverlay>
    );
  }
  if (replacement) return <HiddenCard postId={post.id} creator={creator} state={replacement} onShow={() => setReplacement(null)} />;
  const menu = { creator, onOpenSheet: setSheet, onHide: hide };
  return (
    <>
      <PostCard
        {...menu}
        card={card}
        isOwn={isOwn}
        bookmarkPulse={bookmarkPulse}
        onBookmark={bookmark}
        like={like}
        likeIcon={icon}
        mediaIndex={mediaIndex}
        onMediaIndex={showMediaItem}
        ratio={ratio}
        onMeasured={handleMediaMeasured}
        onSeen={refreshIdentity}
        onTouchMedia={FeedPostViewer.preload}
        onOpenViewer={openViewer}
      />
      <OverlaySlot keep open={isViewerOpen} onClose={closeViewer}>
        {(isOpen) => (
          <FeedPostViewer
            {...card}
            open={isOpen}
            onClose={closeViewer}
            mediaIndex={mediaIndex}
            onMediaIndex={showMediaItem}
            mediaBoxRatio={ratio}
            like={like}
            bookmarkPulse={bookmarkPulse}
            onBookmark={bookmark}
            menu={{ ...menu, post }}
          />
        )}
      </OverlaySlot>
      <OverlaySlot keep open={sheet} onClose={() => setSheet(null)}>
        {(isOpen, name) => (
          <CardSheets
            post={post}
            creator={creator}
            open={isOpen ? name : null}
            onOpen={setSheet}
            onClose={() => setSheet(null)}
            onDeleted={() => replace('deleted')}
          />
        )}
      </OverlaySlot>
    </>
  );
}
