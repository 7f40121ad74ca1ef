/** The demo account's avatar, also the fallback for a missing avatar. */
export const appleProfilePic = '/avatars/amara.jpg';

/** The fallback for a post image that fails to load. */
export const postJellyPic = '/demo/market.jpg';
