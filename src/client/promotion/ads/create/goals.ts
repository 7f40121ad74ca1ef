/*
 * Holds the fixed catalogue of goals, grouped into categories, that GoalSection shows as chips and
 * radio options. The value strings are what the draft is matched against, while labels and hints
 * are display text.
 */
import { CirclePlay, Globe, HandCoins, Heart, MessageCircle, Radio, ShoppingCart, Store, UserPlus, UserRoundSearch } from 'lucide-react';
import type { Icon, RadioOption } from '#/client/kit/index.ts';

/**
 * Value, label and hint are all strings, so the compiler does not notice when two of them are
 * swapped.
 */
const goal = (value: string, icon: Icon, label: string, hint: string): RadioOption<string> => ({ value, icon, label, hint });

/**
 * The tuple type demands at least one goal, so an empty list fails to compile and the first goal
 * can be read without a check for undefined.
 */
export interface GoalCategory {
  value: string;
  label: string;
  /** Selecting the category selects the first one. */
  goals: [RadioOption<string>, ...RadioOption<string>[]];
}

/**
 * Order matters within a category: the first goal is the one preselected, so 'get_leads' starts
 * with website_clicks. Category values must be unique, because GoalSection takes the first match.
 */
export const GOAL_CATEGORIES: readonly GoalCategory[] = [
  {
    value: 'boost_account',
    label: 'Boost account',
    goals: [
      goal('more_likes', Heart, 'More likes and comments', 'Get viewers to engage with your content'),
      goal('more_views', CirclePlay, 'More video views', 'Get more people to watch your video'),
      goal('more_followers', UserPlus, 'More followers', 'Grow your audience with active profile followers'),
      goal('profile_views', UserRoundSearch, 'More profile views', 'Encourage viewers to explore your bio and profile'),
    ],
  },
  {
    value: 'get_sales',
    label: 'Get sales',
    goals: [
      goal('product_sales', ShoppingCart, 'Product purchases', 'Direct buyers straight to your marketplace listings'),
      goal('store_visits', Store, 'Store visits', 'Increase foot traffic to your creator storefront'),
    ],
  },
  {
    value: 'get_leads',
    label: 'Get leads',
    goals: [
      goal('website_clicks', Globe, 'Website clicks', 'Send audience to your external portfolio or business link'),
      goal('direct_messages', MessageCircle, 'Direct inquiries', 'Receive direct messages from interested supporters'),
    ],
  },
  {
    value: 'boost_live',
    label: 'Boost LIVE',
    goals: [
      goal('live_views', Radio, 'Live stream viewers', 'Drive audience into your active or scheduled broadcast'),
      goal('live_tips', HandCoins, 'Tips and contributions', 'Encourage direct digital tokens and financial gifts'),
    ],
  },
];
