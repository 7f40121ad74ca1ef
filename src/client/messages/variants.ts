/** How the creator's conversation screen differs from the fan's. */
export interface ChatVariant {
  quickReplies: readonly string[];
  /** Shown when the two users follow each other. */
  mutualsLine: string;
  /** Supporter insights, pin marks and round video notes. */
  hasCreatorTools: boolean;
  /** The "Tip" and "Sub" buttons, and "Save Sticker" in the reaction bar. */
  hasFanTools: boolean;
  /** Shows a toast after an edit in a real conversation, and after sending media in a local chat. */
  confirmsEverything: boolean;
}

export const CREATOR_VARIANT: ChatVariant = {
  quickReplies: ['Thanks for supporting! ❤️', 'Sending order update... 🛍️', 'Appreciate the tip! 🎁', 'Check out my store presets 🔥'],
  mutualsLine: 'You follow each other on Kelumi',
  hasCreatorTools: true,
  hasFanTools: false,
  confirmsEverything: false,
};

export const FAN_VARIANT: ChatVariant = {
  quickReplies: [
    'Thank you for the content! ❤️',
    'Sending a tip now... 💸',
    'How can I buy your 3D assets? 🛍️',
    'When is the next live stream? 🔥',
  ],
  mutualsLine: 'You both follow each other on Kelumi',
  hasCreatorTools: false,
  hasFanTools: true,
  confirmsEverything: true,
};
