import { windowSignal } from '#/services/lib/index.ts';

/** What can lie over a card; one at a time. */
export type CardSheet = 'edit' | 'delete' | 'share' | 'repost' | 'quote' | 'report';

/** Why a notice stands in the card's place. */
export type HiddenState = 'notInterested' | 'muted' | 'blocked';

/** Somebody said of the post with this id that it is not for them: its card gives way, wherever they said it. */
export const postUnwanted = windowSignal<string>('kelumi:post-unwanted');
