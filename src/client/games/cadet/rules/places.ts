/*
 * Fixed positions on the grounds for the two officers and the four exhibits. `visit.ts` turns them
 * into the places that the main button offers and the arrow leads to.
 */
import type { Spot } from './drill.ts';

export const COMMANDANT = { x: 10, z: -10, name: 'Brigadier Garba' };
export const INSTRUCTOR = { x: 2, z: -3, name: 'Major Musa' };

/** Where the exhibits stand, by exhibit id. */
export const STATIONS = {
  ex_apc: { x: 8, z: 10, label: 'Inspect Armored Patrol Vehicle Exhibit' },
  ex_signals: { x: 8, z: 14, label: 'Inspect Radar & Communications Exhibit' },
  ex_regional_peacekeeping: { x: 2, z: 12, label: 'Inspect Regional Peacekeeping Exhibit' },
  ex_joint_mission: { x: 2, z: 18, label: 'Inspect Joint Mission Exhibit' },
} satisfies Record<string, Spot & { label: string }>;
