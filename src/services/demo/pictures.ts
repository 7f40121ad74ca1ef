/** The demo account's picture, also shown where somebody's own is missing. */
export const appleProfilePic = '/avatars/amara.jpg';

/** Shown where a post's own picture cannot be loaded. */
export const postJellyPic = '/demo/market.jpg';
