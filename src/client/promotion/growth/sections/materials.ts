/**
 * Holds the texts of the campaign materials section: invitations built around a link, and the
 * promotion rules. A Material's key identifies its card and its copy button, so keys must be
 * unique, and the "material-" prefix sets them apart from the link codes that other copy buttons
 * use.
 */
export interface Material {
  key: string;
  title: string;
  text: string;
}

/** Ready-made invitations with the user's link. */
export function invitations(link = '[your Kelumi link]'): Material[] {
  // The placeholder applies when link is undefined, so without a link the first text ends in "Come
  // and join me: [your Kelumi link]". The talking points contain no link and are the same for
  // everyone.
  return [
    {
      key: 'material-whatsapp',
      title: 'WhatsApp status or message',
      text: `I have joined Kelumi, the social app where African creators and their communities meet, share and support each other. Come and join me: ${link}`,
    },
    {
      key: 'material-creator',
      title: 'Message to a creator',
      text: `Hello! I enjoy your work, and I think you would feel at home on Kelumi, the social app for African creators and the people who love what they make. Join through ${link} and review the current features and campaign terms before you start.`,
    },
    {
      key: 'material-community',
      title: 'Community post',
      text: `To every creator, and to everyone who cheers them on: Kelumi brings African posts, short videos, live rooms and direct support together in one place. Join us through ${link} and bring your people along. If you invite others too, make sure that you understand the campaign rules.`,
    },
    {
      key: 'material-short-video',
      title: 'Short-video talking points',
      text: '1. Explain Kelumi in your own words. 2. Show a real feature or a creator’s profile. 3. Say why your audience may find it useful. 4. Share your tracked link. 5. Explain that referrals earn through eligible, verified purchases.',
    },
  ];
}

/**
 * The section uses each rule's text as its React key, so no two rules may be identical. They are
 * displayed in this order.
 */
export const PROMOTION_RULES = [
  'Describe the campaign and its current rewards accurately.',
  'Do not buy sign-ups, create duplicate accounts, refer yourself through your own link, or manipulate clicks and purchases.',
  'Do not send spam in private messages, and make no misleading claims about what Kelumi can do.',
  'Your share is calculated from eligible net platform revenue, after creator shares and direct payment costs. Clicks, sign-ups, tips, wallet deposits and transfers pay nothing.',
  'Tell people that you take part in this programme whenever you promote Kelumi.',
];
