/**
 * The people the player can talk to and the desk to search, each with a place on the ground.
 */
export interface StoryNpc {
  /**
   * Also picks the opening line in `OPENINGS`, the portrait's file name and the key of the witness
   * statement.
   */
  id: 'barista' | 'strategist' | 'counsel' | 'associate';
  name: string;
  role: string;
  x: number;
  z: number;
  color: string;
}

export const STORY_NPCS: readonly StoryNpc[] = [
  { id: 'barista', name: 'Sunny Ekpo', role: 'Barista', x: -9, z: -8, color: '#E67300' },
  { id: 'strategist', name: 'Ronke Alade', role: 'Media Strategist', x: 8, z: -9, color: '#22C55E' },
  { id: 'counsel', name: 'Barrister Ojo', role: 'Legal Counsel', x: 10, z: 8, color: '#3B82F6' },
  { id: 'associate', name: 'K.C. Briggs', role: "Accuser's Associate", x: -8, z: 9, color: '#EF4444' },
];

/** The desk in front of the player's apartment. */
export const DESK = { x: -11, z: -11 };
