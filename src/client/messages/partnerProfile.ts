/*
 * Turns a chat row into the creator profile to show for its partner. A row with a backend
 * recipient is copied field by field, with blanks for what is absent. Another row is completed
 * from a matching demo creator, and then from fixed defaults.
 */
import type { ChatDialogue } from '#/services/chatDialogue.ts';
import { DEMO_ACCOUNT } from '#/services/demo/account.ts';
import { CREATORS } from '#/services/demo/creators.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { PROFILE_FIELDS } from '#/shared/profileFields.ts';

const isSame = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase();

function findDemoCreator({ id, name, username }: ChatDialogue): CreatorProfile | undefined {
  // Checked first, so the demo account wins over an entry of `CREATORS` that would match as well.
  if (`${name} ${username}`.toLowerCase().includes(DEMO_ACCOUNT.id)) return DEMO_ACCOUNT;
  return Object.values(CREATORS).find(
    (creator) => isSame(creator.name, name) || isSame(creator.username, username ?? '') || creator.id === id,
  );
}

/** The profile that "View profile" opens. */
export function getPartnerCreatorProfile(chat: ChatDialogue): CreatorProfile {
  const name = chat.name || 'Creator';
  // "Kwame Mensah" becomes `kwame_mensah`, which serves only where neither the chat nor a demo
  // creator has a value.
  const slug = name.toLowerCase().replace(/\s+/g, '_');
  const shown = { name, avatar: chat.avatar || DEMO_ACCOUNT.avatar, videoAvatarUrl: chat.videoAvatarUrl || undefined, totalTipped: 0 };

  // A real account is never matched with a demo creator of the same name, and nothing is made up about it.
  if (chat.backendRecipientId) {
    const { backendRecipientId: id, isVerified = false, location = '', followers = '' } = chat;
    return { ...shown, id, username: chat.username ?? '', isVerified, location, followers, bio: '' };
  }

  const demo = findDemoCreator(chat);
  // `||` passes over an empty string, while `??` keeps it: an explicit `isVerified: false` or
  // empty `followers` in the chat stays.
  return {
    ...shown,
    id: demo?.id ?? (chat.id || `creator_${slug}`),
    username: chat.username || demo?.username || slug,
    bio: demo?.bio ?? 'Digital creator & visual storyteller on Kelumi.',
    isVerified: chat.isVerified ?? demo?.isVerified ?? true,
    location: chat.location || demo?.location || PROFILE_FIELDS.location.fallback,
    followers: chat.followers ?? demo?.followers ?? '',
    totalTipped: demo?.totalTipped ?? 0,
  };
}
