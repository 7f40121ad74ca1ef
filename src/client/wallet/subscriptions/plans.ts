import { Award, Bell, ChartColumn, Coins, Crown, Download, Heart, MessageCircle, Mic, Palette, ShieldCheck, Zap } from 'lucide-react';
import type { Icon } from '#/client/kit/index.ts';

export type PlanId = 'starter' | 'pro' | 'elite' | 'comment' | 'custom_like';

export interface BillingOption {
  cycle: 'weekly' | 'monthly' | 'quarterly';
  label: string;
  /** Whole naira. */
  price: number;
  subtext: string;
  /** A saving, shown instead of `subtext`. */
  badgeText?: string;
  /** The tier sent to the checkout instead of the plan's id. */
  planTier?: string;
}

export interface PlanBenefit {
  /** The perk preview is chosen by words in the name. */
  name: string;
  icon: Icon;
}

export interface PremiumPlan {
  id: PlanId;
  tabLabel: string;
  name: string;
  tagline: string;
  badge?: string;
  billingOptions: [BillingOption, BillingOption];
  specs: PlanBenefit[];
  /** The benefits of each billing option, where they differ. */
  optionSpecs?: PlanBenefit[][];
}

export const PASS_DAYS = { weekly: 7, monthly: 30, quarterly: 90 };

function option(cycle: BillingOption['cycle'], label: string, price: number, more?: Partial<BillingOption>): BillingOption {
  return { cycle, label, price, subtext: `Prepaid ${PASS_DAYS[cycle]}-day access`, ...more };
}

const CREATOR_BADGE = { name: 'Creator badge beside your username', icon: Award };
const VOICE_COMMENTS = { name: 'Voice comments on your own posts', icon: Mic };

const COMMENT_BASIC = [
  { name: 'Comment Creator badge while subscribed', icon: Award },
  { name: 'Tip button on all your comments', icon: Coins },
  { name: 'Earn from voluntary tips without per-comment approval', icon: ShieldCheck },
  { name: 'Readers choose whether and how much to tip', icon: MessageCircle },
];

export const DEFAULT_PLAN: PremiumPlan = {
  id: 'pro',
  tabLabel: 'Pro',
  name: 'Creator Pro',
  tagline: 'Build a stronger community and understand how your audience engages',
  badge: 'Most popular',
  billingOptions: [option('monthly', 'monthly', 1000), option('quarterly', '3 months', 2700, { badgeText: 'Save 10% · NGN 900/mo' })],
  specs: [
    CREATOR_BADGE,
    VOICE_COMMENTS,
    { name: 'Advanced earnings and analytics', icon: ChartColumn },
    { name: 'Supporter-only posts, rooms and polls', icon: Crown },
    { name: 'Community moderation tools', icon: ShieldCheck },
    { name: 'Custom profile layout and branding', icon: Palette },
  ],
};

/** In the order of the hub's tabs. */
export const PLANS: PremiumPlan[] = [
  {
    id: 'starter',
    tabLabel: 'Starter',
    name: 'Creator Starter',
    tagline: 'Make your creator identity recognizable across your posts and profile',
    billingOptions: [option('monthly', 'monthly', 500), option('quarterly', '3 months', 1350, { badgeText: 'Save 10% · NGN 450/mo' })],
    specs: [
      CREATOR_BADGE,
      { name: 'Custom profile colors and featured post', icon: Palette },
      { name: 'Basic analytics and earnings overview', icon: ChartColumn },
      { name: 'Core monetization and supporter tools', icon: Coins },
    ],
  },
  DEFAULT_PLAN,
  {
    id: 'elite',
    tabLabel: 'Elite',
    name: 'Creator Elite',
    tagline: 'Deepen audience intelligence and expand your supporter enterprise',
    badge: 'Top creator suite',
    billingOptions: [option('monthly', 'monthly', 2500), option('quarterly', '3 months', 6750, { badgeText: 'Save 10% · NGN 2,250/mo' })],
    specs: [
      CREATOR_BADGE,
      VOICE_COMMENTS,
      { name: 'Revenue, churn, lifetime-value and funnel analytics', icon: ChartColumn },
      { name: 'Exportable analytics and forecast estimates', icon: Download },
      { name: 'Advanced rooms, events and supporter management', icon: Crown },
      { name: 'Paid creator experiences', icon: Zap },
    ],
  },
  {
    id: 'comment',
    tabLabel: 'Comments',
    name: 'Comment Creator',
    tagline: 'Turn thoughtful participation into a more recognizable creator experience',
    badge: 'Comment Creator',
    billingOptions: [
      option('monthly', 'Basic · monthly', 200, { planTier: 'comment_basic' }),
      option('monthly', 'Pro · monthly', 500, { planTier: 'comment_pro' }),
    ],
    specs: COMMENT_BASIC,
    optionSpecs: [
      COMMENT_BASIC,
      [
        { name: 'Everything in Comment Creator Basic', icon: Award },
        { name: 'Voice comments and voice replies up to 30 seconds', icon: Mic },
      ],
    ],
  },
  {
    id: 'custom_like',
    tabLabel: 'Custom Like',
    name: 'Custom Like Identity',
    tagline: 'Make your creator identity recognizable with bespoke interaction branding',
    badge: 'Audience branding',
    billingOptions: [
      option('weekly', 'weekly', 100),
      option('monthly', 'monthly', 300, { badgeText: 'Save 30% vs. four weekly renewals' }),
    ],
    specs: [
      { name: 'Custom Like button tailored to your niche', icon: Heart },
      { name: 'Personalized follower reaction notifications', icon: Bell },
      { name: 'Post & reel interaction branding', icon: Award },
    ],
  },
];

/** The three creator plans are shown, but cannot be bought yet. */
export const isPreviewPlan = ({ id }: PremiumPlan): boolean => id !== 'comment' && id !== 'custom_like';

export const customLikePlanId = ({ cycle }: BillingOption) => (cycle === 'weekly' ? 'weekly' : 'monthly');
