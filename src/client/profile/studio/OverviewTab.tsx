/*
 * Draws the studio's analytics as a column of sections filled from constants. `Rise`, `Dot`,
 * `SplitBar` and `Headline` are the small pieces the sections share. `Dot` and `SplitBar` take
 * their colours from `SEGMENTS` by position, so a legend matches its bar only while both follow
 * the same order. `TopPosts` is the one section that uses the studio store, where it keeps the
 * chosen sort.
 */
import { Eye, Info } from 'lucide-react';
import { Card, Chips, cx, ProgressBar, Tag } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { AUDIENCE, COUNTRIES, ENGAGEMENT, FORMATS, MONTHS, SUMMARY, TOP_POSTS } from './analytics.ts';
import { announce, type Studio } from './studio.ts';

/**
 * `as const` keeps each value's literal type, such as 'viewed', where a plain array would widen it
 * to `string`.
 */
const SORTS = [
  { value: 'viewed', label: 'Most viewed' },
  { value: 'engaged', label: 'Most Engaged' },
  { value: 'performing', label: 'Top Performing' },
] as const;

/** The colours of a split bar's segments, in order. */
const SEGMENTS = ['bg-amber', 'bg-orange', 'bg-soft'];

/**
 * Adds thousands separators, so 12500 reads "12,500".
 */
const grouped = (count: number): string => count.toLocaleString('en-NG');

/**
 * The upward arrow and the green are fixed, so this suits increases only. `percent` is text and is
 * printed as written, which preserves a trailing zero.
 */
const Rise = ({ percent }: { percent: string }) => <span className="text-sm font-bold whitespace-nowrap text-green">↑ {percent}%</span>;

/**
 * `index` is a position in `SEGMENTS`, so 0 to 2 have a colour and a higher one leaves the dot
 * without any.
 */
const Dot = ({ index }: { index: number }) => <span className={cx('inline-block size-2 shrink-0 rounded-full', SEGMENTS[index])} />;

/**
 * Shares are percentages in segment order: [60, 40] gives an amber part of 60% and an orange one
 * of 40%. The gaps take room as well, so the parts shrink slightly to fit when the shares add up
 * to 100. The colour is also the React key, so more than three shares would have neither a colour
 * nor a distinct key. The bar is hidden from screen readers, and its callers print the same shares
 * as text.
 */
const SplitBar = ({ shares }: { shares: number[] }) => (
  <div aria-hidden className="flex h-2.5 gap-1">
    {shares.map((share, index) => (
      <span key={SEGMENTS[index]} className={cx('rounded-full', SEGMENTS[index])} style={{ width: `${share}%` }} />
    ))}
  </div>
);

/**
 * `figure` is printed as it comes, so a caller with a number formats it first, as `Audience` does
 * with `grouped`.
 */
const Headline = ({ figure, rise, caption }: { figure: string; rise: string; caption: string }) => (
  <p className="flex flex-wrap items-baseline gap-x-2">
    <span className="text-3xl font-extrabold text-white">{figure}</span>
    <Rise percent={rise} />
    <span className="text-xs text-muted">{caption}</span>
  </p>
);

/**
 * Each value in `MONTHS` is a height in percent of the 9rem row, so 50 draws a bar of 4.5rem, and
 * the bars stand on a common base line. Screen readers get the whole chart as one image, so its
 * label has to be kept in step with the data. The grid has twelve columns, one for each month.
 */
const Engagement = () => (
  <Card title="Engagement">
    <Headline figure={ENGAGEMENT.total} rise={ENGAGEMENT.rise} caption="(From last month)" />
    <div role="img" aria-label="Engagement by month, rising from January to December" className="grid grid-cols-12">
      {Object.entries(MONTHS).map(([month, height]) => (
        <div key={month} className="grid grid-rows-[9rem_auto] items-end justify-items-center gap-2">
          <span className="w-3.5 rounded-t-full bg-linear-to-t from-orange/5 to-orange/70 p-[3px]" style={{ height: `${height}%` }}>
            <span className="block size-2 rounded-full bg-amber shadow-[0_0_10px_2px] shadow-amber/70" />
          </span>
          <span className="text-[min(0.625rem,2.6vw)]/3.5 text-muted">{month}</span>
        </div>
      ))}
    </div>
  </Card>
);

/**
 * `name` is the React key, so two metrics must not share one.
 */
const Summary = () => (
  <section>
    <h3 className="mb-3 text-lg font-extrabold text-white">Summary metrics</h3>
    <dl className="grid grid-cols-2 gap-3">
      {SUMMARY.map(({ name, figure, rise }) => (
        <div key={name} className="surface p-4">
          <dt className="text-sm font-semibold">{name}</dt>
          <dd>
            <span className="mr-2 text-2xl font-extrabold text-white">{figure}</span>
            <Rise percent={rise} />
            <span className="block text-xs text-muted">(From last month)</span>
          </dd>
        </div>
      ))}
    </dl>
  </section>
);

/**
 * The chosen chip is written to the store and read back from it, so it is still selected after a
 * visit to another tab. A post's title serves as the picture's alternative text, which also gives
 * its button a name. `no-referrer` keeps the page's address out of the picture requests.
 */
function TopPosts({ studio }: { studio: Studio }) {
  const sort = useStore(studio, (state) => state.sort);
  return (
    <section>
      <div className="flex items-center gap-2 text-muted">
        <h3 className="text-lg font-extrabold text-white">23 posts</h3>
        <Info aria-hidden size={15} />
        <span className="ml-auto text-sm">last 7 days</span>
      </div>
      <Chips
        label="Sort posts"
        options={SORTS}
        value={sort}
        onChange={(next) => studio.set({ sort: next })}
        className="my-3 *:grow *:justify-center *:px-3 *:text-xs"
      />
      <div className="grid grid-cols-4 gap-2">
        {TOP_POSTS.map(({ id, picture, views, title }) => (
          <button
            key={id}
            type="button"
            onClick={() => announce(`Viewing analytics for "${title}"`)}
            className="relative aspect-[3/4] overflow-hidden rounded-card bg-card"
          >
            <img
              src={picture}
              alt={title}
              loading="lazy"
              referrerPolicy="no-referrer"
              className="absolute inset-0 size-full object-cover"
            />
            <span className="shade-up absolute inset-x-0 bottom-0 flex items-center gap-1 p-2 pt-8 text-xs font-bold text-white">
              <Eye aria-hidden size={13} />
              {views}
            </span>
          </button>
        ))}
      </div>
    </section>
  );
}

/**
 * Only the female share is stored and the male share is the rest of 100, so the two always add up:
 * 58 leaves 42. Dots 0 and 1 follow the order of the array given to `SplitBar`; swapping one
 * without the other would mislabel the colours.
 */
const Audience = () => (
  <Card title="Audience summary" aside={<Tag>last 7 days</Tag>}>
    <Headline figure={grouped(AUDIENCE.total)} rise={AUDIENCE.rise} caption="Total Viewers" />
    <SplitBar shares={[AUDIENCE.femaleShare, 100 - AUDIENCE.femaleShare]} />
    <p className="flex justify-between text-sm font-semibold">
      <span>
        <Dot index={0} /> Female: {AUDIENCE.femaleShare}%
      </span>
      <span>
        <Dot index={1} /> Male: {100 - AUDIENCE.femaleShare}%
      </span>
    </p>
  </Card>
);

/**
 * The bar and the list both walk `FORMATS` in order, so an index gives a segment and its dot the
 * same colour. `SEGMENTS` has three colours, so a fourth format would need another one there. The
 * tag is optional and is left out when empty.
 */
const Formats = () => (
  <Card title="Engagement on Kelumi" text="Where your content gets highest audience interactions">
    <SplitBar shares={FORMATS.map(({ share }) => share)} />
    <ul className="-mt-2 divide-y divide-hairline">
      {FORMATS.map(({ name, detail, count, rise, share, tag }, index) => (
        <li key={name} className="grid grid-cols-[1fr_auto] gap-x-4 gap-y-0.5 py-3 last:pb-0">
          <span className="flex items-center gap-2 font-bold text-white">
            <Dot index={index} />
            {name}
            {tag && <Tag>{tag}</Tag>}
          </span>
          <span className="text-right font-bold text-white">
            {grouped(count)} <Rise percent={rise} />
          </span>
          <span className="pl-4 text-xs text-muted">{detail}</span>
          <span className="text-right text-xs text-muted">{share}% of interactions</span>
        </li>
      ))}
    </ul>
  </Card>
);

/**
 * One `share` sets both the printed percentage and the length of the progress bar, so they cannot
 * disagree. The flag is hidden from screen readers because the name beside it says the same.
 */
const Countries = () => (
  <Card title="Top Countries" text="African audience reach and regional viewer density" aside={<Tag>Africa Region</Tag>}>
    <ul className="grid gap-2">
      {COUNTRIES.map(({ name, flag, share, viewers }) => (
        <li key={name} className="grid grid-cols-[auto_1fr_auto] items-center gap-x-3 rounded-card bg-white/4 p-3">
          <span aria-hidden className="row-span-2 text-2xl">
            {flag}
          </span>
          <span className="font-bold text-white">{name}</span>
          <span className="text-right font-bold text-white">{grouped(viewers)}</span>
          <span className="text-xs text-muted">{share}% of total viewers</span>
          <span className="text-right text-xs text-muted">Total Viewers</span>
          <ProgressBar percent={share} label={`Share of ${name}`} className="relative col-span-3 mt-2.5" />
        </li>
      ))}
    </ul>
  </Card>
);

export function OverviewTab({ studio }: { studio: Studio }) {
  // `tabular-nums` is inherited, so setting it here gives digits equal width in all the sections.
  // The order below is the order on screen.
  return (
    <div className="grid grid-cols-1 gap-5 tabular-nums">
      <Engagement />
      <Summary />
      <TopPosts studio={studio} />
      <Audience />
      <Formats />
      <Countries />
    </div>
  );
}
