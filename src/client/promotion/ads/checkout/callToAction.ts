/*
 * Maps a campaign goal to the label, description and icon that both previews show for it. It is a
 * pure lookup without state, and an id that matches no case still gets a usable result.
 */
import { CirclePlay, Eye, Globe, MessageCircle, Radio, ShoppingBag, Store, Users, Zap } from 'lucide-react';
import type { Icon } from '#/client/kit/index.ts';

export interface CallToAction {
  label: string;
  desc: string;
  icon: Icon;
}

/** The button that an ad shows, by the id of its goal. */
export function goalCallToAction(goal: string, name: string): CallToAction {
  // The ids must match exactly, including case and underscores. A renamed goal would raise no type
  // error, since `goal` is a plain string; it would just fall through to the default.
  switch (goal) {
    case 'more_likes':
      return { label: 'Like and Comment', desc: 'Promoted to engage creator followers', icon: Zap };
    case 'more_views':
      return { label: 'Watch Full Video', desc: 'Optimized for maximum video completions', icon: CirclePlay };
    case 'more_followers':
      // The only case that uses `name`. The caller passes one that is already filled in, so the
      // label does not end after "Follow".
      return { label: `Follow ${name}`, desc: 'Direct profile conversion surge', icon: Users };
    case 'profile_views':
      return { label: 'View Profile', desc: 'Drives traffic directly to creator bio', icon: Eye };
    case 'product_sales':
      return { label: 'Shop Now · Store', desc: 'Direct e-commerce storefront checkout', icon: ShoppingBag };
    case 'store_visits':
      return { label: 'Visit Creator Store', desc: 'Showcases creator product inventory', icon: Store };
    case 'website_clicks':
      return { label: 'Learn More', desc: 'Sends supporters to your website link', icon: Globe };
    case 'direct_messages':
      return { label: 'Send Message', desc: 'Opens immediate direct inquiry chat', icon: MessageCircle };
    case 'live_views':
      return { label: 'Join LIVE Broadcast', desc: 'Streams viewers straight into your broadcast', icon: Radio };
    case 'live_tips':
      return { label: 'Send Tip', desc: 'Encourages monetary digital tokens', icon: Zap };
    // Shares its label with `website_clicks`, but has its own description and icon.
    default:
      return { label: 'Learn More', desc: 'Standard high-priority placement', icon: Zap };
  }
}
