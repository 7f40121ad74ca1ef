// Live rooms. None is live before the user has opened the hub, so nothing of this area loads until then.
import { onDemand } from '#/client/kit/index.ts';

/** The "Listen live" pills on Home. */
export const LiveRoomPills = onDemand(() => import('./LiveRoomPills.tsx'));
/** Every overlay of the area: the hub, the forms, the active room and its player. */
export const RoomOverlays = onDemand(() => import('./RoomOverlays.tsx'));
