import { windowSignal } from '#/services/lib/index.ts';

/** A card's sheets and dialogs. Only one is open at a time. */
export type CardSheet = 'edit' | 'delete' | 'share' | 'repost' | 'quote' | 'report';

/** Why a card is replaced by `HiddenCard`. */
export type HiddenState = 'notInterested' | 'muted' | 'blocked';

/** Sent with a post id when the user chooses "Not interested" outside the card, so that the card hides itself. */
export const postUnwanted = windowSignal<string>('kelumi:post-unwanted');
