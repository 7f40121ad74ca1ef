/**
 * Describes the radio stations of the race as data, and their music as functions. A station value
 * is the key to both tables: STATIONS holds the texts and the step length, PATTERNS the function
 * that sounds a single step. Patterns keep no state and no clock, so the caller has to count the
 * steps from 0 to 15 and pass the start time. Sound goes out through the RadioVoices passed in, so
 * any object with those methods can play them.
 */
export type RadioStation = 'street_beat' | 'fuji_express' | 'ojuelegba_drill' | 'off';

interface Station {
  /** As the race announces it. */
  name: string;
  /**
   * At 135, the 16 steps of a pattern last 2,160 ms.
   */
  stepMilliseconds: number;
  /** Its entry in the hub's list of stations. */
  listing?: { name: string; genre: string; tempo: string; description: string };
}

/** In the order of the station button. */
export const STATIONS: Record<RadioStation, Station> = {
  street_beat: {
    name: 'Kelumi Street Beat (Amapiano FM)',
    stepMilliseconds: 135,
    listing: { name: 'Kelumi Street Beat', genre: 'Amapiano FM', tempo: '114 BPM', description: 'Warm log drums & jazzy chords' },
  },
  fuji_express: {
    name: 'Fuji Express 105.5 FM',
    stepMilliseconds: 115,
    listing: {
      name: 'Fuji Express 105.5',
      genre: 'Street Fuji Percussion',
      tempo: '128 BPM',
      description: 'Fast talking drums & brass accents',
    },
  },
  ojuelegba_drill: {
    name: 'Ojuelegba Drill 99.1',
    stepMilliseconds: 105,
    listing: {
      name: 'Ojuelegba Drill 99.1',
      genre: 'Lagos Street Drill',
      tempo: '140 BPM',
      description: 'Sliding 808 bass & high-energy hats',
    },
  },
  off: { name: 'Radio Muted', stepMilliseconds: 135 },
};

/** What the patterns play on. Every voice takes the start time on the audio clock. */
export interface RadioVoices {
  playRadioKick(time: number, frequency?: number, level?: number): void;
  playRadioLogDrum(time: number, frequency?: number, level?: number): void;
  playRadioShaker(time: number, level?: number): void;
  playRadioChord(time: number, frequencies: number[], level?: number): void;
  playRadioTalkingDrum(time: number, frequency?: number, level?: number): void;
  playRadioBell(time: number, frequency?: number, level?: number): void;
  playRadio808Bass(time: number, frequency?: number, level?: number): void;
  playRadioHiHat(time: number, level?: number): void;
  playRadioSnare(time: number, level?: number): void;
}

/**
 * An A minor seventh from A3 to G4, in hertz.
 */
const CHORD = [220, 261.63, 329.63, 392];

/** Each pattern plays one of its 16 steps. */
export const PATTERNS: Record<RadioStation, (radio: RadioVoices, time: number, step: number) => void> = {
  street_beat(radio, time, step) {
    if (step % 4 === 0) radio.playRadioKick(time, 55, 0.22);
    if (step === 2) radio.playRadioLogDrum(time, 65, 0.28);
    if ([5, 10, 14].includes(step)) radio.playRadioLogDrum(time, 48, 0.28);
    if (step % 2 === 0) radio.playRadioShaker(time, 0.04);
    if (step === 0 || step === 6) radio.playRadioChord(time, CHORD, 0.08);
  },
  fuji_express(radio, time, step) {
    // Sounds on 0, 3, 6, 7, 9, 11, 12 and 15. The pitch follows step % 4: step 6 gives 160 + 35 *
    // 2 = 230, step 7 gives 265.
    if (step % 3 === 0 || step === 7 || step === 11) radio.playRadioTalkingDrum(time, 160 + 35 * (step % 4), 0.2);
    // Without the limit the bell would ring on 15 and again one step later, on 0 of the next
    // round.
    if (step % 3 === 0 && step < 15) radio.playRadioBell(time, 880, 0.06);
    if (step % 8 === 0) radio.playRadioKick(time, 65, 0.2);
  },
  ojuelegba_drill(radio, time, step) {
    if ([0, 6, 10].includes(step)) radio.playRadio808Bass(time, 42, 0.32);
    if (step % 2 === 1) radio.playRadioHiHat(time, 0.04);
    if (step === 8) radio.playRadioSnare(time, 0.14);
  },
  // The record demands a function for every station, so silence is an empty one.
  off() {},
};
