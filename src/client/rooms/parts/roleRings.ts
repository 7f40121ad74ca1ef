import type { RoomRole } from '../records.ts';

/** The outline around a participant's picture. */
export const ROLE_RINGS: Record<RoomRole, string> = {
  host: 'outline-amber',
  cohost: 'outline-white/80',
  speaker: 'outline-white/25',
  listener: 'outline-transparent',
};
