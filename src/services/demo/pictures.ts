/** The demo account's avatar, also the fallback for a missing avatar. */
export const appleProfilePic = '/avatars/amara.jpg';
