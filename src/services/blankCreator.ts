import type { CreatorProfile } from './records.ts';

/** A profile card from the few fields that are known. The profile page loads the rest. */
export const blankCreator = (fields: Partial<CreatorProfile>): CreatorProfile => ({
  id: '',
  name: '',
  username: '',
  avatar: '',
  isVerified: false,
  location: '',
  bio: '',
  followers: '0',
  totalTipped: 0,
  ...fields,
});
