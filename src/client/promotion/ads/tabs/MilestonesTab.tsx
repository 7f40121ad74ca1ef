/*
 * Shows an advertiser's milestones as a fixed list of cards under a heading and a demonstration
 * note. The data is the constant in this module: nothing is loaded, computed or stored, so the tab
 * looks the same for each member. The tab spreads each entry of the list into a card, which picks
 * its badge and colours from the unlocked flag and its bar from the percentage.
 */
import { CircleCheck, Trophy } from 'lucide-react';
import { cx, DemoNote, IconDisc, ProgressBar } from '#/client/kit/index.ts';

interface AdvertiserMilestone {
  /**
   * Serves as the React key of the card, so it must be unique in the list.
   */
  id: string;
  title: string;
  desc: string;
  /**
   * Set by hand beside the progress and not derived from it. A new entry must keep the two in
   * step, as 100 goes with true here and 51 with false.
   */
  unlocked: boolean;
  /** Percent. */
  progress: number;
  reward: string;
}

/**
 * Cards appear in this order, with no sorting by state or progress.
 */
const MILESTONES: AdvertiserMilestone[] = [
  {
    id: 'm1',
    title: 'First Promotion',
    desc: 'Launched your debut ad campaign',
    unlocked: true,
    progress: 100,
    reward: '₦500 Ad Credit Granted',
  },
  {
    id: 'm2',
    title: 'Follower Booster',
    desc: 'Gained 100+ followers from campaigns',
    unlocked: true,
    progress: 100,
    reward: 'Exclusive Profile Badge',
  },
  {
    id: 'm3',
    title: 'High Impact Reach',
    desc: 'Generated ₦10,000 in tips via boosted posts',
    unlocked: true,
    progress: 100,
    reward: 'Priority Placement Score Boost',
  },
  {
    id: 'm4',
    title: 'Visual Champion',
    desc: 'Reach 100k views on campaign elements',
    unlocked: false,
    progress: 51,
    reward: '₦2,000 Promotional Voucher',
  },
  {
    id: 'm5',
    title: 'Consistent Advertiser',
    desc: 'Run campaigns for 14 consecutive days',
    unlocked: false,
    progress: 78,
    reward: 'Verified Advertiser Ring',
  },
];

/**
 * Takes a whole milestone as its props. The tick is hidden from screen readers because the badge
 * already says "Unlocked" in words, and the bar's label carries the title to tell one card's
 * progress from another's.
 */
const MilestoneCard = ({ title, desc, unlocked, progress, reward }: AdvertiserMilestone) => (
  <li className="surface p-4">
    <div className="flex items-start gap-3">
      <div className="min-w-0 flex-1">
        <h3 className="flex items-center gap-1.5 font-bold text-white">
          {title}
          {unlocked && <CircleCheck aria-hidden size={17} className="text-green" />}
        </h3>
        <p className="text-sm text-muted">{desc}</p>
      </div>
      <span className={cx('rounded-full px-2.5 py-0.5 text-xs font-bold', unlocked ? 'bg-green/14 text-green' : 'bg-white/8 text-muted')}>
        {unlocked ? 'Unlocked' : 'Locked'}
      </span>
    </div>
    <ProgressBar percent={progress} label={`Progress of ${title}`} className="my-3" />
    <p className="text-sm font-semibold text-amber">Reward: {reward}</p>
  </li>
);

export function MilestonesTab() {
  return (
    <div className="flex flex-col gap-3 px-4 pb-6">
      <div className="surface glow flex items-center gap-3.5 p-4">
        <IconDisc icon={Trophy} variant="accent" />
        <div className="min-w-0">
          <h2 className="text-lg font-extrabold text-white">Advertiser Milestones</h2>
          <p className="text-sm text-muted">Complete spend and engagement achievements to unlock promotional vouchers and badges.</p>
        </div>
      </div>
      <DemoNote className="px-1">Demonstration: sample progress, and no reward is paid.</DemoNote>
      <ul className="flex flex-col gap-3">
        {MILESTONES.map((milestone) => (
          <MilestoneCard key={milestone.id} {...milestone} />
        ))}
      </ul>
    </div>
  );
}
