/** Units are metres and seconds. The player drives towards +z, and +x is the driver's left. */

/** The carriageway spans half of this to either side of x = 0. */
export const ROAD_WIDTH = 16;
export const LANE_CENTRES = [-6, -2, 2, 6];
/** Segment i is centred on z = i × SEGMENT_LENGTH. */
export const SEGMENT_LENGTH = 70;
export const LAST_SEGMENT_INDEX = 45;
export const GOAL_DISTANCE = 3000;
/** Height of the vehicle's floor while it hovers. */
export const HOVER_HEIGHT = 0.35;

export type Chassis = 'hover_danfo' | 'hover_keke' | 'hover_speeder';

const TOP_SPEEDS: Record<Chassis, number> = { hover_danfo: 38, hover_keke: 30, hover_speeder: 44 };

/** The controls that are held down. */
export interface RaceInput {
  throttle: boolean;
  brake: boolean;
  steerLeft: boolean;
  steerRight: boolean;
  handbrake: boolean;
}

export interface RacePhysics {
  speed: number;
  maxSpeed: number;
  acceleration: number;
  braking: number;
  isDrifting: boolean;
  /** In radians. Positive when leaning to the left. */
  bodyRoll: number;
  isHopping: boolean;
  hopY: number;
  hopVelocity: number;
  /** Phase of the bobbing, in radians. */
  hoverBob: number;
}

export interface RaceStats {
  fuel: number;
  health: number;
  distanceCovered: number;
  distanceToSanctuary: number;
  cashCollected: number;
  magnetActiveTime: number;
}

export interface WalkerRecord {
  id: string;
  type: 'hawker_food' | 'citizen_agbada' | 'citizen_casual';
  x: number;
  z: number;
  speed: number;
  /** Direction along z. */
  dir: 1 | -1;
  /** Phase of the stride, in radians. */
  walkCycle: number;
}

export interface PickupRecord {
  id: string;
  type: 'coin' | 'fuel' | 'magnet' | 'vulcanizer';
  x: number;
  z: number;
  collected?: boolean;
}

export interface HazardRecord {
  id: string;
  type: 'pothole';
  x: number;
  z: number;
  hit?: boolean;
}

export interface TrafficRecord {
  id: string;
  type: 'hover_danfo' | 'hover_keke';
  x: number;
  z: number;
  speed: number;
  /** The x that the vehicle steers towards. */
  lane: number;
  hit?: boolean;
}

/** One run of the race, as plain data. `advanceRun` and `addSegment` change it in place. */
export interface RaceRun {
  chassis: Chassis;
  /** Position of the player's vehicle. Its z is `stats.distanceCovered`. */
  x: number;
  y: number;
  physics: RacePhysics;
  stats: RaceStats;
  pedestrians: WalkerRecord[];
  pickups: PickupRecord[];
  hazards: HazardRecord[];
  trafficVehicles: TrafficRecord[];
  lastChunkGenerated: number;
  outcome?: 'victory' | 'game_over';
}

export function newRun(chassis: Chassis): RaceRun {
  return {
    chassis,
    x: 0,
    y: HOVER_HEIGHT,
    physics: {
      speed: 0,
      maxSpeed: TOP_SPEEDS[chassis],
      acceleration: 22,
      braking: 32,
      isDrifting: false,
      bodyRoll: 0,
      isHopping: false,
      hopY: 0,
      hopVelocity: 0,
      hoverBob: 0,
    },
    stats: {
      fuel: 100,
      health: 100,
      distanceCovered: 0,
      distanceToSanctuary: GOAL_DISTANCE,
      cashCollected: 202,
      magnetActiveTime: 0,
    },
    pedestrians: [],
    pickups: [],
    hazards: [],
    trafficVehicles: [],
    lastChunkGenerated: -1,
  };
}
