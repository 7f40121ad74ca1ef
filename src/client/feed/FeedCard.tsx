import { Suspense, useEffect, useEffectEvent, useState } from 'react';
import { onDemand } from '#/client/kit/index.ts';
import { useSignal } from '#/services/lib/index.ts';
import { removePost } from '#/services/state/homeFeed.ts';
import { type CardSheet, type HiddenState, postUnwanted } from './card/cardState.ts';
import { displayCreator, isCurrentUserCreator } from './card/creatorMatch.ts';
import { HiddenCard } from './card/HiddenCard.tsx';
import { handoffFeedMedia, resumeFeedMedia } from './card/handoff.ts';
import { chooseMediaBoxRatio, measureMedia, showsVideo } from './card/mediaRules.ts';
import { PostCard } from './card/PostCard.tsx';
import { useCardLike } from './card/useCardLike.ts';
import type { FeedCardProps } from './types.ts';

const FeedPostViewer = onDemand(() => import('./viewer/FeedPostViewer.tsx'));
const CardSheets = onDemand(() => import('./sheets/CardSheets.tsx'));
const DeletedPostNotice = onDemand(() => import('./card/DeletedPostNotice.tsx'));

/** What lies over the card stays mounted from its first opening on: it closes gently and remembers. */
function useOverlay<Name extends string>() {
  const [open, setOpen] = useState<Name | null>(null);
  const [wasOpened, setWasOpened] = useState(false);
  return {
    open,
    wasOpened,
    show(name: Name) {
      setOpen(name);
      setWasOpened(true);
    },
    close: () => setOpen(null),
  };
}

/** One post of the Home feed. Its counts and caption are its own from the first drawing on. */
export default function FeedCard(props: FeedCardProps) {
  const [caption, setCaption] = useState(props.post.caption);
  const card = { ...props, post: { ...props.post, caption } };
  const { post, currentUser, onAddToast, onRepost, onQuote } = card;
  const creator = displayCreator(post.creator, currentUser);
  const [face, setFace] = useState<HiddenState | 'deleted' | 'gone' | null>(null);
  const [shareCount, setShareCount] = useState(post.shares || 0);
  const [bookmarkPulse, setBookmarkPulse] = useState(0);
  const sheets = useOverlay<CardSheet>();
  const viewer = useOverlay<'viewer'>();
  const { like, icon, refreshIdentity } = useCardLike({ ...card, isOwn: isCurrentUserCreator(post.creator, currentUser) });

  const [mediaIndex, setMediaIndex] = useState(0);
  const currentMediaUrl = post.mediaUrls[mediaIndex] ?? '';
  const [measured, setMeasured] = useState<{ url: string; ratio: 0.75 | 1 }>();
  const ratio = measured?.url === currentMediaUrl ? measured.ratio : chooseMediaBoxRatio(post, mediaIndex);
  const turnTo = (index: number) => setMediaIndex((index + post.mediaUrls.length) % post.mediaUrls.length);

  /** The list counts these too, but a standing card keeps its own number. */
  const counted =
    <Values extends unknown[]>(share: ((...values: Values) => void) | undefined) =>
    (...values: Values) => {
      share?.(...values);
      if (share) setShareCount((count) => count + 1);
    };
  const repost = onRepost && counted(onRepost);
  const bookmark = () => {
    setBookmarkPulse((pulse) => pulse + 1);
    card.onToggleBookmark?.();
  };

  const handleMediaMeasured = (width: number, height: number) => {
    const box = measureMedia(currentMediaUrl, showsVideo(post, currentMediaUrl), width, height);
    if (box) setMeasured({ url: currentMediaUrl, ratio: box });
  };
  const openViewer = () =>
    FeedPostViewer.whenLoaded(() => {
      handoffFeedMedia.send({ src: currentMediaUrl });
      viewer.show('viewer');
    });
  const closeViewer = () => {
    viewer.close();
    resumeFeedMedia.send({ src: currentMediaUrl });
  };

  useSignal(postUnwanted, (id) => {
    if (id !== post.id) return;
    if (viewer.open) closeViewer();
    setFace('notInterested');
  });
  // The list would bring a deleted post back the next time that it draws this card.
  const leave = useEffectEvent(() => {
    if (face === 'deleted' || face === 'gone') removePost(post.id);
  });
  useEffect(() => () => leave(), []);

  if (face === 'gone') return null;
  if (face === 'deleted') {
    return (
      <Suspense>
        <DeletedPostNotice postId={post.id} onAddToast={onAddToast} onRestored={() => setFace(null)} onGone={() => setFace('gone')} />
      </Suspense>
    );
  }
  if (face) return <HiddenCard postId={post.id} creator={creator} state={face} onShow={() => setFace(null)} />;
  return (
    <>
      <PostCard
        card={card}
        creator={creator}
        shareCount={shareCount}
        bookmarkPulse={bookmarkPulse}
        onBookmark={bookmark}
        like={like}
        likeIcon={icon}
        mediaIndex={mediaIndex}
        onMediaIndex={turnTo}
        ratio={ratio}
        onMeasured={handleMediaMeasured}
        onSeen={refreshIdentity}
        onTouchMedia={FeedPostViewer.preload}
        onOpenViewer={openViewer}
        onOpenSheet={(sheet) => CardSheets.whenLoaded(() => sheets.show(sheet))}
        onHide={setFace}
      />
      {viewer.wasOpened && (
        <Suspense>
          <FeedPostViewer
            {...card}
            open={viewer.open !== null}
            onClose={closeViewer}
            mediaIndex={mediaIndex}
            onMediaIndex={turnTo}
            mediaBoxRatio={ratio}
            like={like}
            isBookmarked={card.isBookmarked ?? false}
            bookmarkPulse={bookmarkPulse}
            onBookmark={bookmark}
            handedness={card.handedness ?? 'right'}
            onRepost={repost}
          />
        </Suspense>
      )}
      {sheets.wasOpened && (
        <Suspense>
          <CardSheets
            post={post}
            creator={creator}
            open={sheets.open}
            onOpen={sheets.show}
            onClose={sheets.close}
            onAddToast={onAddToast}
            onCaption={setCaption}
            onDeleted={() => setFace('deleted')}
            onShared={setShareCount}
            onRepost={repost}
            onQuote={onQuote && counted(onQuote)}
          />
        </Suspense>
      )}
    </>
  );
}
