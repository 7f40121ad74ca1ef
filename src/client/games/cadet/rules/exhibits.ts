import type { MilitaryState } from '../../save/gameStates.ts';

export interface ExhibitItem {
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
      'Five armies brought five ways of doing everything. They learned to pool their supplies, share radio frequencies, and keep corridors open to safe havens for civilians.',
  },
  {
    id: 'ex_joint_mission',
    title: 'UNAMID: Two Flags over Darfur',
    category: 'Peace Operations',
    description:
      'From 2007 to 2020, the African Union and the United Nations ran one mission together in western Sudan. With almost 26,000 soldiers and police authorised, it was among the largest ever sent to protect civilians.',
    historicalContext:
      'Much of the work needed no shot: calming a roadblock with words, escorting unarmed mediators between villages, and liaison patrols that came back every week, until people knew their names.',
  },
  {
    id: 'ex_signals',
    title: 'Tactical Communications & Signal Discipline',
    category: 'Military Communications',
    description:
      'VHF radio reaches about as far as you can see. HF bounces off the upper atmosphere and can cross a desert. Both carry your voice to everyone who listens, friend or not.',
    historicalContext:
      'Hence the discipline: a clear call sign, a short message, and the phonetic alphabet, in use since 1956. You run past it in every drill: Alpha, Bravo, Charlie, Delta.',
  },
  {
    id: 'ex_apc',
    title: 'Armored Personnel Carriers & Supply Convoy',
    category: 'Defensive Equipment',
    description:
      'More than ten tonnes of steel on wheels, built to bring people home. Wheeled carriers move troops on ordinary roads, and ride at the head and the tail of aid convoys.',
    historicalContext:
      'Keep 50 metres between vehicles, so that one mine never stops two. Watch all 360 degrees, and form a perimeter at every halt, even if it is only for a puncture.',
  },
];

export const EXHIBIT_CATALOG: ReadonlyMap<string, ExhibitItem> = new Map(EXHIBITS.map((item) => [item.id, item]));

export function completeExhibit(state: MilitaryState, id: string): MilitaryState {
  if (state.completedExhibits.includes(id)) return state;
  const completedExhibits = [...state.completedExhibits, id];
  const historyMastery = Math.min(100, Math.round((completedExhibits.length / EXHIBIT_CATALOG.size) * 100));
  return { ...state, completedExhibits, historyMastery };
}
