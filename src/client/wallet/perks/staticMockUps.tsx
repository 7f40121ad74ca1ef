/*
 * Draws the perk samples that need no interaction. The components take no props, keep no state and
 * make no requests; they lay out constants inside the shared `MockUp` frame. Figures are finished
 * strings, so currency signs, separators and units are part of the text and nothing is calculated
 * from them. Rows that come from a list use their own label, name or symbol as the React key,
 * which must therefore stay unique within its list.
 */
import { ChartColumn, Coins, Heart, ShieldCheck } from 'lucide-react';
import { Avatar, cx, Tag, VerifiedBadge } from '#/client/kit/index.ts';
import { formatHandle } from '#/services/lib/index.ts';
import { Initial, MockUp, SAMPLE_CREATOR, TILE, VerifiedName } from './mockUpParts.tsx';

/**
 * The list is laid out in a grid of three columns, so a fourth figure would wrap onto a second
 * row.
 */
const PROFILE_FIGURES = [
  { label: 'Followers', value: '48.2k', colour: 'text-white' },
  { label: 'Tip Volume', value: '₦620k', colour: 'text-amber' },
  { label: 'Supporters', value: '1,204', colour: 'text-green' },
];

/**
 * Passes no title, so the frame draws no header and the coloured band comes first. The band's
 * negative margins cancel the frame's padding of 3.5 to reach its edges. The next block moves up
 * by 9 spacing units, of which the frame's gap takes 2.5, so it overlaps the band by 6.5. In the
 * figures `dt` precedes `dd`, as a description list requires, and `flex-col-reverse` shows the
 * value above its label.
 */
export const ProfileBrandingPreview = () => (
  <MockUp>
    <div className="-mx-3.5 -mt-3.5 h-16 bg-linear-to-r from-orange/80 to-amber/80" />
    <div className="-mt-9 flex items-end justify-between">
      <Avatar src={SAMPLE_CREATOR.avatar} size={56} className="ring-2 ring-orange" />
      <Tag variant="solid">Featured Creator</Tag>
    </div>
    <div>
      <VerifiedName name={SAMPLE_CREATOR.name} />
      <p className="text-xs text-muted">{formatHandle(SAMPLE_CREATOR.username)} · Kelumi Creator Suite</p>
      <p className="mt-1.5">Textile stories from Durban, one pattern a week.</p>
    </div>
    <dl className={cx(TILE, 'grid grid-cols-3 text-center')}>
      {PROFILE_FIGURES.map(({ label, value, colour }) => (
        <div key={label} className="flex flex-col-reverse">
          <dt className="text-2xs text-muted">{label}</dt>
          <dd className={cx('text-base font-extrabold', colour)}>{value}</dd>
        </div>
      ))}
    </dl>
  </MockUp>
);

/**
 * The growth text carries its own sign but is drawn in green whatever it says, so a decline would
 * need a colour of its own.
 */
const FUNNEL_FIGURES = [
  { label: 'Monthly Reach', value: '184,500', growth: '+24% this month', colour: 'text-white' },
  { label: 'Reader Tip Velocity', value: '₦72,400', growth: '+18% this week', colour: 'text-amber' },
];

/**
 * The retention rate is written twice, as text and as the width of the bar, and both must change
 * together. The width class has to stay a literal, because Tailwind finds class names by scanning
 * the source and would miss one assembled at run time. The subheading's negative margin reduces
 * the frame's gap from 2.5 to 0.5, which ties it to the title.
 */
export const AnalyticsPreview = () => (
  <MockUp title="Audience Intelligence" aside={<ChartColumn aria-hidden size={16} className="text-amber" />}>
    <p className="-mt-2 font-bold text-white">Live Performance Funnel</p>
    <div className="grid grid-cols-2 gap-2">
      {FUNNEL_FIGURES.map(({ label, value, growth, colour }) => (
        <div key={label} className={TILE}>
          <p className="text-xs text-muted">{label}</p>
          <p className={cx('text-xl font-extrabold', colour)}>{value}</p>
          <p className="text-2xs font-bold text-green">{growth}</p>
        </div>
      ))}
    </div>
    <div className={TILE}>
      <p className="flex justify-between text-xs text-muted">
        Supporter Retention Rate <b className="text-white">86%</b>
      </p>
      <div className="mt-2 h-1.5 rounded-full bg-raised">
        <div className="accent h-full w-[86%] rounded-full" />
      </div>
    </div>
  </MockUp>
);

/**
 * `as const` keeps each `variant` as its literal type. Without it they would widen to `string`,
 * and the type check against the variants of `Tag` would be lost.
 */
const MODERATION_SETTINGS = [
  { name: 'Automated phrase filtering', hint: 'Blocks spam and abusive keywords automatically', value: 'Active', variant: 'success' },
  { name: 'Subscriber slow mode', hint: 'Limits reply rate to prioritize thoughtful discourse', value: '15 sec', variant: 'accent' },
] as const;

/**
 * The values on the right are plain tags, not controls, so the settings can be read here but not
 * switched.
 */
export const ModerationPreview = () => (
  <MockUp title="Community Shield" aside={<ShieldCheck aria-hidden size={16} className="text-amber" />}>
    {MODERATION_SETTINGS.map(({ name, hint, value, variant }) => (
      <div key={name} className={cx(TILE, 'flex items-center justify-between gap-3')}>
        <div>
          <p className="font-bold text-white">{name}</p>
          <p className="text-xs text-muted">{hint}</p>
        </div>
        <Tag variant={variant}>{value}</Tag>
      </div>
    ))}
  </MockUp>
);

/**
 * Eight symbols in four columns fill two rows exactly. The hover ring is pure CSS; the tiles are
 * spans without a click handler.
 */
export const EmojiReactionPreview = () => (
  <MockUp title="Custom Emoji Packs" aside="Creator Channel Stickers">
    <div className="grid grid-cols-4 gap-2 text-center text-2xl">
      {['🚀', '🔥', '💡', '⚡', '🏆', '💎', '🎯', '👑'].map((emoji) => (
        <span key={emoji} className={cx(TILE, 'ring-orange/60 hover:ring-1')}>
          {emoji}
        </span>
      ))}
    </div>
  </MockUp>
);

/**
 * Each text begins with a space because it directly follows the bold name, and JSX drops the line
 * break between the two. Without that space, name and verb would run together.
 */
const REACTIONS = [
  { name: 'Tunde', text: ' scored your post: "Five-a-side at sunset"', action: 'Custom Action: SCORE · 2m ago' },
  { name: 'Ama', text: ' leveled up your reel: "One life left"', action: 'Custom Action: LEVEL UP · 14m ago' },
];

/**
 * The first entry gets the accent circle and an orange heart; any later one gets the plain circle
 * and an amber heart. The `relative` wrapper anchors the heart to the circle's corner, and its
 * outline in the card's colour sets it apart from the circle.
 */
export const ReactionNotificationPreview = () => (
  <MockUp title="Follower Notifications" aside={<Tag>Live Feed</Tag>}>
    {REACTIONS.map(({ name, text, action }, index) => (
      <div key={name} className={cx(TILE, 'flex items-center gap-3')}>
        <span className="relative">
          <Initial name={name} isAccent={index === 0} />
          <Heart
            aria-hidden
            size={16}
            className={cx('absolute -right-1 -bottom-1 stroke-card', index === 0 ? 'fill-orange' : 'fill-amber')}
          />
        </span>
        <div>
          <p>
            <b className="text-white">{name}</b>
            {text}
          </p>
          <p className="font-mono text-2xs text-amber">{action}</p>
        </div>
      </div>
    ))}
  </MockUp>
);

/**
 * Both tiles stretch to the height of the grid row, and `flex-1` on the captions takes up the
 * spare space, so the two tags line up at the bottom even if one caption is longer. The right tile
 * spells out its classes instead of using `TILE`, which would add a second, competing background.
 */
export const PostReelBrandingPreview = () => (
  <MockUp title="Unified Post & Reel Branding" aside="Cross-Format">
    <div className="grid grid-cols-2 gap-2 text-xs">
      <div className={cx(TILE, 'flex flex-col items-start gap-2')}>
        <p className="flex items-center gap-1 font-bold text-white">
          Feed Post <VerifiedBadge size={10} />
        </p>
        <p className="line-clamp-2 flex-1">The winning goal, from behind the net.</p>
        <Tag>
          <Heart aria-hidden size={11} className="fill-current" /> SCORE <span>1.4k</span>
        </Tag>
      </div>
      <div className="flex flex-col items-start gap-2 rounded-card bg-orange/10 p-3 ring-1 ring-orange/50 ring-inset">
        <p className="flex w-full justify-between font-bold text-amber">
          Kelumi Reel <span className="text-muted">0:30</span>
        </p>
        <p className="line-clamp-2 flex-1">Three touches that turned the match.</p>
        <Tag variant="solid">
          <Heart aria-hidden size={11} className="fill-current" /> SCORE <span>3.8k</span>
        </Tag>
      </div>
    </div>
  </MockUp>
);

/**
 * `resolvePerkPreview` falls back to this sample for names that match no rule. The row is written
 * out instead of using `CreatorRow`, since that would show an avatar image and a verified badge,
 * while this one has an initial and a text label. The growing middle column pushes the tip tag to
 * the right edge.
 */
export const CommentTipsPreview = () => (
  <MockUp title="Comment Creator Tips" aside={<Coins aria-hidden size={16} className="text-amber" />}>
    <div className={TILE}>
      <div className="flex items-center gap-2.5">
        <Initial name="Emeka" />
        <div className="min-w-0 flex-1">
          <p className="font-bold text-white">Emeka O.</p>
          <p className="text-2xs font-bold text-amber">Verified Commentator</p>
        </div>
        <Tag>+₦200 tip received</Tag>
      </div>
      <p className="mt-2.5">"Thank you for explaining the mic settings. The hum in my recordings is finally gone."</p>
    </div>
  </MockUp>
);
