/*
 * Draws four perk samples that react to clicks, each inside the shared `MockUp` frame. What a
 * click changes is held in the component's own `useState`, so a fresh mount starts again from the
 * initial values. The voice and feed samples take their creator from the first demo post, while
 * the custom like sample uses `SAMPLE_CREATOR`. The feed sample differs from the others in that it
 * loads the real `FeedCard` and has to intercept its clicks.
 */
import { Heart, Pause, Play, Volume2 } from 'lucide-react';
import { type MouseEvent, useState } from 'react';
import { FeedCard } from '#/client/feed/index.ts';
import { Button, cx, IconButton, LazyBoundary, loadFailure, Skeleton, Tag } from '#/client/kit/index.ts';
import { FEED_POSTS } from '#/services/demo/posts.ts';
import { formatHandle } from '#/services/lib/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { CreatorRow, MockUp, SAMPLE_CREATOR, TILE } from './mockUpParts.tsx';

/**
 * The cast asserts that the demo list has at least one post. With an empty list this would be
 * undefined, and the previews that read its `creator` would throw when they render.
 */
const baseSamplePost = FEED_POSTS[0] as FeedPost;

/**
 * Heights are percentages of the row. The index becomes the id because heights repeat (40 and 45
 * both occur twice) and could not serve as React keys. It also gives the bar's position for the
 * comparison with `PLAYED_BARS`.
 */
const WAVEFORM = [40, 70, 95, 60, 45, 80, 100, 75, 50, 85, 65, 40, 55, 90, 45].map((height, id) => ({ id, height }));
/**
 * While playing, the bars with ids 0 to 7 turn orange and the other seven of the 15 stay pale.
 */
const PLAYED_BARS = 8;

/**
 * No sound is played and no timer runs. The button flips one flag, which swaps its label and icon
 * and colours the first bars, and the sample stays that way until the next click.
 */
export function VoiceCommentPreview() {
  const [isPlaying, setPlaying] = useState(false);
  const { avatar, name, username } = baseSamplePost.creator;
  return (
    <MockUp title="Voice Discussion Preview" aside="Kelumi Voice Engine">
      <CreatorRow avatar={avatar} name={name} line={formatHandle(username)} />
      <div className={TILE}>
        <p className="flex items-center gap-1.5 text-xs font-bold text-white">
          <Volume2 aria-hidden size={14} className="text-amber" /> Voice Comment <span className="ml-auto text-muted">0:24</span>
        </p>
        <div className="my-2 flex items-center gap-3">
          <IconButton
            label={isPlaying ? 'Pause' : 'Play'}
            icon={isPlaying ? Pause : Play}
            iconSize={18}
            variant="accent"
            onClick={() => setPlaying(!isPlaying)}
          />
          <div aria-hidden className="flex h-8 flex-1 items-center justify-between">
            {WAVEFORM.map(({ id, height }) => (
              <span
                key={id}
                style={{ height: `${height}%` }}
                className={cx('w-1.5 rounded-full', isPlaying && id < PLAYED_BARS ? 'bg-orange' : 'bg-white/25')}
              />
            ))}
          </div>
        </div>
        <p className="text-xs text-muted">Subscribers can leave and receive high-definition voice replies directly on creator posts.</p>
      </div>
    </MockUp>
  );
}

/**
 * The post is rebuilt from `baseSamplePost` on each render, so the shared demo record is not
 * changed. The like count is derived rather than stored: a post with 10 likes shows 11 while
 * `isLiked` is true and 10 again after a second click.
 */
export function BadgeFeedPreview() {
  const [isLiked, setLiked] = useState(false);
  const post = {
    ...baseSamplePost,
    // Without ids, the card neither reports that it was seen nor asks for its creator's settings.
    id: '',
    creator: { ...baseSamplePost.creator, id: '', isVerified: false },
    // A still, because a video could play with sound, which no click would mute.
    mediaUrls: [baseSamplePost.posterUrl ?? ''],
    likes: baseSamplePost.likes + Number(isLiked),
    isLikedByMe: isLiked,
  };
  /** The card's buttons act for real, so no click reaches them. */
  const handleClick = (event: MouseEvent) => {
    // This runs in the capture phase on the wrapper, before React would call the click handlers
    // inside the card, so stopping here keeps them from running. `preventDefault` is needed as
    // well, because the browser would still follow a link by itself.
    event.stopPropagation();
    event.preventDefault();
    // With the empty post id the selector is `#btn-react-`, so this depends on the card building
    // its button's id in the same way. `closest` also accepts a click that lands on an icon or a
    // number inside the button.
    if ((event.target as Element).closest(`#btn-react-${post.id}`)) setLiked(!isLiked);
  };
  return (
    <MockUp title="Kelumi Feed Preview" aside="Actual Home Feed Card">
      {/* Scaled down, because the card needs the full width of a phone. */}
      <div onClickCapture={handleClick} className="-mx-4 -mb-4 [zoom:0.875]">
        <LazyBoundary fallback={<Skeleton className="m-3.5 h-80 rounded-media" />} errorFallback={loadFailure}>
          <FeedCard post={post} />
        </LazyBoundary>
      </div>
    </MockUp>
  );
}

/**
 * Each share is used twice, as the label and as the CSS width of the bar behind it, so it must
 * stay a valid percentage. The shares add up to 100 and do not move when an option is chosen.
 * Topics are the React keys and must differ.
 */
const POLL_OPTIONS = [
  { topic: 'Pricing your first commission', share: '64%' },
  { topic: 'Lighting with one window', share: '26%' },
  { topic: 'Editing on a phone', share: '10%' },
];

/**
 * Holds the index of a single choice, starting with the first option. Clicking the chosen option
 * again leaves it chosen. `isolate` on the button gives the bar's negative z-index a local
 * stacking context: the bar lies behind the text but not behind the button's own background.
 */
export function SupporterPollPreview() {
  const [selected, setSelected] = useState(0);
  return (
    <MockUp title="Supporter-Only Poll" aside={<Tag>Subscribers</Tag>}>
      <p className="font-bold text-white">What should open next week's exclusive live room?</p>
      {POLL_OPTIONS.map(({ topic, share }, index) => (
        <button
          key={topic}
          type="button"
          aria-pressed={index === selected}
          onClick={() => setSelected(index)}
          className="relative isolate flex h-11 items-center justify-between overflow-hidden rounded-card bg-card px-3 ring-orange aria-pressed:font-bold aria-pressed:text-white aria-pressed:ring-1"
        >
          <span style={{ width: share }} className="absolute inset-y-0 left-0 -z-1 bg-orange/15" />
          {topic} <span className="tabular-nums">{share}</span>
        </button>
      ))}
    </MockUp>
  );
}

/**
 * These strings are the label, the React key and the stored state at once, so they must be unique.
 * The initial style below has to match one of them, or no chip would start highlighted.
 */
const LIKE_STYLES = ['Score', 'Level up', 'Hit'];
/**
 * The viewer's own like is added on top. The sample starts liked and shows 243, and taking the
 * like back shows 242.
 */
const OTHERS_LIKES = 242;

/**
 * Style and like are independent: choosing another style renames the button and the message but
 * keeps the like and its count.
 */
export function CustomLikePreview() {
  const [style, setStyle] = useState('Score');
  const [isLiked, setLiked] = useState(true);
  const chips = (
    <div className="flex gap-1">
      {LIKE_STYLES.map((choice) => (
        <button
          key={choice}
          type="button"
          aria-pressed={choice === style}
          onClick={() => setStyle(choice)}
          className={cx(
            'touch-target h-7 rounded-full px-2.5 font-bold whitespace-nowrap',
            choice === style ? 'accent' : 'bg-raised text-soft',
          )}
        >
          {choice}
        </button>
      ))}
    </div>
  );
  return (
    <MockUp title="Interaction Style:" aside={chips}>
      <CreatorRow
        avatar={SAMPLE_CREATOR.avatar}
        name={SAMPLE_CREATOR.name}
        line={`${formatHandle(SAMPLE_CREATOR.username)} · Creator Suite`}
      >
        <Tag>Custom Like</Tag>
      </CreatorRow>
      <p>Personalize the standard like button on your posts and reels so your audience engages in the vocabulary of your niche.</p>
      <div className="flex items-center gap-3">
        <Button size="small" variant={isLiked ? 'accent' : 'soft'} aria-pressed={isLiked} onClick={() => setLiked(!isLiked)}>
          <Heart aria-hidden size={15} className={cx(isLiked && 'fill-current')} />
          {style} <span className="tabular-nums">{OTHERS_LIKES + Number(isLiked)}</span>
        </Button>
        <p className="text-xs text-muted">{isLiked ? `Audience reaction registered as "${style}"` : 'Tap to test custom action'}</p>
      </div>
    </MockUp>
  );
}
