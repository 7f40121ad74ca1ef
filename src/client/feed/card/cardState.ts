/** What can lie over a card; one at a time. */
export type CardSheet = 'edit' | 'delete' | 'share' | 'repost' | 'quote' | 'report';

/** Why a notice stands in the card's place. */
export type HiddenState = 'notInterested' | 'muted' | 'blocked';
