/**
 * Holds the fixed racers that the hall of fame lists, and a rival's name. Time and score are
 * finished display text, and the order is kept by hand.
 */
interface Racer {
  name: string;
  handle: string;
  time: string;
  score: string;
  vehicle: string;
}

/** Made-up racers, best first. */
export const RACERS: Racer[] = [
  { name: 'Ronke Adisa', handle: 'ronkejets', time: '1m 42s', score: '9,850 pts', vehicle: 'Hover Danfo' },
  { name: 'Emeka Obiora', handle: 'emekadodges', time: '1m 58s', score: '8,400 pts', vehicle: 'Hover Danfo' },
  { name: 'Bisi Lawal', handle: 'bisinobrake', time: '2m 14s', score: '7,200 pts', vehicle: 'Speeder' },
  { name: 'Musa Garba', handle: 'musakeke', time: '2m 30s', score: '6,800 pts', vehicle: 'Hover Keke' },
];

export const RIVAL = 'MUSA';
