/*
 * Holds the texts of the exhibits and records which of them the cadet has completed. The list is
 * indexed once by id, and the size of that index is also the total against which the mastery
 * percentage is measured. Completing an exhibit returns a new progress state with the id added and
 * the percentage worked out afresh.
 */
import type { MilitaryState } from '../state.ts';

export interface ExhibitItem {
  /**
   * Stored in `completedExhibits`, so renaming one makes a saved completion count as a different
   * exhibit.
   */
  id: string;
  title: string;
  category: string;
  description: string;
  historicalContext: string;
}

const EXHIBITS: readonly ExhibitItem[] = [
  {
    id: 'ex_regional_peacekeeping',
    title: 'ECOMOG: West Africa Keeps Its Own Peace',
    category: 'Regional Peacekeeping',
    description:
      'In August 1990, soldiers from Ghana, Nigeria, Guinea, Sierra Leone and The Gambia landed in Monrovia in the middle of a civil war. The force helped restore civil order in Liberia and, in 1998, brought back the elected government of Sierra Leone.',
    historicalContext:
      'Five armies bring five ways of doing everything. The lesson for the next force: one supply line for all, shared radio frequencies, and open corridors to safe havens for civilians.',
  },
  {
    id: 'ex_joint_mission',
    title: 'UNAMID: Two Flags over Darfur',
    category: 'Peace Operations',
    description:
      'From 2007 to 2020, the African Union and the United Nations ran one mission together in western Sudan. With almost 26,000 soldiers and police authorised, it was one of the largest peacekeeping missions ever, sent to protect civilians.',
    historicalContext:
      'Its lesson is to stop a fight before it starts: calm a roadblock with words, escort unarmed mediators to the talks, and send liaison patrols so often that villagers know them by name.',
  },
  {
    id: 'ex_signals',
    title: 'Tactical Communications & Signal Discipline',
    category: 'Military Communications',
    description:
      'VHF radio reaches little further than you can see. HF bounces off the upper atmosphere and can cross a desert. Both carry your voice to everyone who listens, friend or not.',
    historicalContext:
      'Hence the discipline: a clear call sign, a short message, and the phonetic alphabet, unchanged since 1956. You run past it in every drill: Alpha, Bravo, Charlie, Delta.',
  },
  {
    id: 'ex_apc',
    title: 'Armored Personnel Carriers & Supply Convoy',
    category: 'Defensive Equipment',
    description:
      'Ten tonnes of steel and more, on wheels, built to bring people home. Carriers like this one move troops on ordinary roads, and escort aid convoys where the way is not safe.',
    historicalContext:
      'Keep 50 metres between vehicles, so that one mine does not stop two. Watch all 360 degrees, and form a perimeter at every halt, even if it is only for a puncture.',
  },
];

/**
 * Ids must be unique: with a duplicate, the later item would replace the earlier one and the total
 * would shrink.
 */
export const EXHIBIT_CATALOG: ReadonlyMap<string, ExhibitItem> = new Map(EXHIBITS.map((item) => [item.id, item]));

export function completeExhibit(state: MilitaryState, id: string): MilitaryState {
  // A repeated visit returns the very same object, so it neither adds a second entry nor raises
  // the percentage.
  if (state.completedExhibits.includes(id)) return state;
  const completedExhibits = [...state.completedExhibits, id];
  // With four exhibits each counts 25, so three give 75. The cap matters when the saved list holds
  // ids that are not in the catalogue: five entries would otherwise give 125. The id is not
  // checked here, so callers should pass one from the catalogue.
  const historyMastery = Math.min(100, Math.round((completedExhibits.length / EXHIBIT_CATALOG.size) * 100));
  return { ...state, completedExhibits, historyMastery };
}
