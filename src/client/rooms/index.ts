// Live rooms. They exist only in memory, so nothing of this area loads before the hub has been opened.
import { onDemand } from '#/client/kit/index.ts';

/** The "Listen live" pills on Home. */
export const LiveRoomPills = onDemand(() => import('./LiveRoomPills.tsx'));
/** Every overlay of the area: the hub, the forms, the active room and its player. */
export const RoomOverlays = onDemand(() => import('./RoomOverlays.tsx'));
