/*
 * Builds the race's sounds from oscillators and noise, with no recordings. `init` comes first: it
 * creates the context and three lasting channels, for the engine, the drift hiss and the radio.
 * The engine and the hiss run all the time, silent at first, and `updateEngine` only steers their
 * parameters. Effects and radio notes instead create their own nodes for each sound. The radio is
 * an interval that hands the current step to the station's pattern, along with this engine as the
 * instrument to play on. `isMuted` and the context's state decide whether anything new sounds.
 */
import { PATTERNS, type RadioStation, type RadioVoices, STATIONS } from './stations.ts';

/** Exponential ramps cannot reach zero. */
const SILENCE = 0.001;
/**
 * Steps in a bar, after which a pattern repeats.
 */
const STEPS = 16;

// The mix: the radio is about as loud as the engine at top speed.
const ENGINE_LEVEL = 0.2;
/** In dB, for everything above the drums, which a phone's speaker hardly plays. */
const RADIO_TREBLE = 14;

/** One note. Its times are in seconds after its start. */
interface Tone {
  /** Defaults to "sine". */
  wave?: OscillatorType;
  frequency: number;
  /** Glides to this frequency within `glide` seconds. */
  glideTo?: number;
  glide?: number;
  /** Changes to this frequency after 0.05 seconds. */
  jumpTo?: number;
  level: number;
  /**
   * Seconds until the tone has fallen to `SILENCE`.
   */
  fade: number;
  /**
   * Should be no shorter than `fade`, or the tone is cut off while it can still be heard, with a
   * click.
   */
  stop: number;
}

// These use the context's factory methods, because the prefixed context has no node constructors.

function oscillator(ctx: AudioContext, type: OscillatorType, frequency: number): OscillatorNode {
  const node = ctx.createOscillator();
  node.type = type;
  node.frequency.value = frequency;
  return node;
}

function filter(ctx: AudioContext, type: BiquadFilterType, frequency: number, q = 1): BiquadFilterNode {
  const node = ctx.createBiquadFilter();
  node.type = type;
  node.frequency.value = frequency;
  node.Q.value = q;
  return node;
}

function volume(ctx: AudioContext, level: number): GainNode {
  const node = ctx.createGain();
  node.gain.value = level;
  return node;
}

function fading(ctx: AudioContext, start: number, level: number, seconds: number): GainNode {
  const node = volume(ctx, level);
  // Gives the ramp its starting point. Without it, a tone scheduled for later would begin its fade
  // too early, before `start`.
  node.gain.setValueAtTime(level, start);
  node.gain.exponentialRampToValueAtTime(SILENCE, start + seconds);
  return node;
}

/** `shape` scales the sample at each part of the length, from 0 to 1. */
function noise(ctx: AudioContext, seconds: number, shape: (part: number) => number = () => 1): AudioBufferSourceNode {
  const length = Math.floor(ctx.sampleRate * seconds);
  const buffer = ctx.createBuffer(1, length, ctx.sampleRate);
  const samples = buffer.getChannelData(0);
  // Moves the random value from 0..1 to -1..1, the range of a sample.
  for (let index = 0; index < length; index += 1) samples[index] = (Math.random() * 2 - 1) * shape(index / length);
  const source = ctx.createBufferSource();
  source.buffer = buffer;
  return source;
}

/**
 * Each note gets its own nodes, because an oscillator can be started only once. They are chained
 * as source, fade, output, and the scheduled stop ends the source.
 */
function play(ctx: AudioContext, output: AudioNode, start: number, tone: Tone): void {
  const source = oscillator(ctx, tone.wave ?? 'sine', tone.frequency);
  source.frequency.setValueAtTime(tone.frequency, start);
  // An exponential ramp needs a target other than 0, so a `glideTo` of 0 counts as no glide.
  if (tone.glideTo && tone.glide) source.frequency.exponentialRampToValueAtTime(tone.glideTo, start + tone.glide);
  if (tone.jumpTo) source.frequency.setValueAtTime(tone.jumpTo, start + 0.05);
  source.connect(fading(ctx, start, tone.level, tone.fade)).connect(output);
  source.start(start);
  source.stop(start + tone.stop);
}

/** Synthesises every sound of the race. Without audio support, all of it does nothing. */
export class GameAudioEngine implements RadioVoices {
  ctx?: AudioContext;
  isMuted = false;
  /**
   * With `hoverHumOsc`, one of the two sources of the engine's sound; both pass through
   * `turbineFilter`.
   */
  turbineOsc?: OscillatorNode;
  hoverHumOsc?: OscillatorNode;
  turbineFilter?: BiquadFilterNode;
  /**
   * Follows the driving. The fixed `ENGINE_LEVEL` comes after it as a separate gain.
   */
  turbineGain?: GainNode;
  driftFilter?: BiquadFilterNode;
  driftGain?: GainNode;
  radioStation: RadioStation = 'street_beat';
  radioGain?: GainNode;
  radioBeatInterval?: ReturnType<typeof setInterval>;
  /** Shared by all stations, so a new station joins in the middle of the bar. */
  beatStep = 0;

  /** Creates the context on the first call, and wakes it on later ones. Call it in response to a user's action. */
  init(): void {
    if (this.ctx) {
      if (this.ctx.state !== 'running') this.ctx.resume().catch(() => {});
      return;
    }
    try {
      const Context = window.AudioContext ?? (window as { webkitAudioContext?: typeof AudioContext }).webkitAudioContext;
      if (!Context) return;
      const ctx = new Context();
      // Stored before the channels are built, because the setup methods read it from `this`.
      this.ctx = ctx;
      this.turbineOsc = oscillator(ctx, 'sawtooth', 55);
      this.hoverHumOsc = oscillator(ctx, 'sine', 32);
      this.turbineFilter = filter(ctx, 'lowpass', 350, 4);
      // Starts at 0, so the oscillators stay silent until the first `updateEngine`.
      this.turbineGain = volume(ctx, 0);
      this.turbineOsc.connect(this.turbineFilter);
      this.hoverHumOsc.connect(this.turbineFilter);
      this.turbineFilter.connect(this.turbineGain).connect(volume(ctx, ENGINE_LEVEL)).connect(ctx.destination);
      this.turbineOsc.start();
      this.hoverHumOsc.start();
      // Each setup has its own `try`, so a failing drift channel does not cost the radio. `call`
      // is needed because a method taken off the object loses its `this`.
      for (const setup of [this.setupHoverDriftNoise, this.setupRadio]) {
        try {
          setup.call(this);
        } catch {
          // The other channels still work.
        }
      }
    } catch (error) {
      console.warn('AudioContext init skipped', error);
    }
  }

  setupHoverDriftNoise(): void {
    const { ctx } = this;
    if (!ctx) return;
    const source = noise(ctx, 1);
    // The one second of noise repeats without end; `driftGain` decides when it is heard.
    source.loop = true;
    this.driftFilter = filter(ctx, 'bandpass', 1600, 3.5);
    this.driftGain = volume(ctx, 0);
    source.connect(this.driftFilter).connect(this.driftGain).connect(ctx.destination);
    source.start();
  }

  setupRadio(): void {
    if (!this.ctx) return;
    this.radioGain = volume(this.ctx, 1);
    // Lifts what lies above 250 Hz; 14 dB is about five times the amplitude.
    const treble = filter(this.ctx, 'highshelf', 250);
    treble.gain.value = RADIO_TREBLE;
    this.radioGain.connect(treble).connect(this.ctx.destination);
    this.startRadioPlayback();
  }

  setRadioStation(station: RadioStation): void {
    this.radioStation = station;
    this.startRadioPlayback();
  }

  cycleRadioStation(): RadioStation {
    const order = Object.keys(STATIONS) as RadioStation[];
    // The modulo wraps the last station round to the first. The order is that of the keys in
    // `STATIONS`.
    this.setRadioStation(order[(order.indexOf(this.radioStation) + 1) % order.length] as RadioStation);
    return this.radioStation;
  }

  getRadioStation(): RadioStation {
    return this.radioStation;
  }

  getRadioStationName(): string {
    return STATIONS[this.radioStation].name;
  }

  startRadioPlayback(): void {
    // Clearing first keeps it to one interval, however often this is called. With the station
    // "off" or the sound muted it ends there, so this method also serves to stop the radio.
    this.#stopRadio();
    if (!this.ctx || this.isMuted || this.radioStation === 'off') return;
    this.radioBeatInterval = setInterval(() => this.tickRadioBeat(), STATIONS[this.radioStation].stepMilliseconds);
  }

  tickRadioBeat(): void {
    // While the context is suspended, ticks pass without moving `beatStep`, so the bar goes on
    // where it left off.
    const ctx = this.#audible();
    if (!ctx || !this.radioGain || this.radioStation === 'off') return;
    const step = this.beatStep % STEPS;
    this.beatStep += 1;
    PATTERNS[this.radioStation](this, ctx.currentTime, step);
  }

  /**
   * The drop in pitch makes the thump: by default from 2.2 * 60 = 132 Hz down to 32.
   */
  playRadioKick(time: number, frequency = 60, level = 0.2): void {
    this.#playOnRadio(time, { frequency: 2.2 * frequency, glideTo: 32, glide: 0.12, level, fade: 0.14, stop: 0.15 });
  }

  playRadioLogDrum(time: number, frequency = 52, level = 0.25): void {
    this.#playOnRadio(time, { frequency: 1.8 * frequency, glideTo: frequency, glide: 0.06, level, fade: 0.22, stop: 0.24 });
  }

  playRadioShaker(time: number, level = 0.05): void {
    if (!this.ctx || !this.radioGain) return;
    const hiss = filter(this.ctx, 'highpass', 5000);
    hiss.connect(this.radioGain);
    play(this.ctx, hiss, time, { frequency: 440, level, fade: 0.04, stop: 0.05 });
  }

  /**
   * The level is shared among the notes, so their sum stays the same: three notes at 0.06 get 0.02
   * each. An empty list plays nothing.
   */
  playRadioChord(time: number, frequencies: number[], level = 0.06): void {
    for (const frequency of frequencies) {
      this.#playOnRadio(time, { frequency, level: level / frequencies.length, fade: 0.35, stop: 0.38 });
    }
  }

  playRadioTalkingDrum(time: number, frequency = 180, level = 0.15): void {
    this.#playOnRadio(time, { wave: 'triangle', frequency, glideTo: 0.7 * frequency, glide: 0.12, level, fade: 0.14, stop: 0.15 });
  }

  playRadioBell(time: number, frequency = 880, level = 0.06): void {
    this.#playOnRadio(time, { frequency, level, fade: 0.1, stop: 0.12 });
  }

  playRadio808Bass(time: number, frequency = 45, level = 0.3): void {
    this.#playOnRadio(time, { frequency: 1.5 * frequency, glideTo: frequency, glide: 0.08, level, fade: 0.28, stop: 0.3 });
  }

  playRadioHiHat(time: number, level = 0.04): void {
    this.#playOnRadio(time, { wave: 'triangle', frequency: 9500, level, fade: 0.03, stop: 0.04 });
  }

  playRadioSnare(time: number, level = 0.15): void {
    this.#playOnRadio(time, { wave: 'triangle', frequency: 240, level, fade: 0.09, stop: 0.1 });
  }

  /** `speedRatio` is the speed as a fraction of the top speed. */
  updateEngine(speedRatio: number, throttle: number, isDrifting: boolean): void {
    const ctx = this.#audible();
    if (!ctx) return;
    // Moves a parameter gradually, since a jump in volume or pitch on each update could be heard
    // as a click. A channel that was not set up is skipped.
    const approach = (param: AudioParam | undefined, value: number, timeConstant: number) =>
      param?.setTargetAtTime(value, ctx.currentTime, timeConstant);
    const isPushing = throttle > 0;
    // At half speed the curve gives 0.5 ** 0.75 = 0.59, so about 223 Hz, or 253 with the throttle
    // open. The exponent makes the pitch rise fastest at low speed.
    approach(this.turbineOsc?.frequency, 52 + speedRatio ** 0.75 * (340 - 52) + (isPushing ? 30 : 0), 0.04);
    approach(this.hoverHumOsc?.frequency, 32 + 24 * speedRatio, 0.04);
    approach(this.turbineGain?.gain, 0.09 + 0.14 * speedRatio + (isPushing ? 0.08 : 0), 0.06);
    approach(this.turbineFilter?.frequency, 300 + 1100 * speedRatio + (isPushing ? 500 : 0), 0.06);
    if (isDrifting && speedRatio > 0.15) {
      // The cap of 0.24 is reached at a ratio of about 0.86.
      approach(this.driftGain?.gain, Math.min(0.24, 0.28 * speedRatio), 0.04);
      approach(this.driftFilter?.frequency, 1400 + 900 * speedRatio, 0.04);
    } else {
      approach(this.driftGain?.gain, 0, 0.08);
    }
  }

  playLagosHorn(): void {
    const ctx = this.#audible();
    if (!ctx) return;
    const blast = (start: number, length: number) => {
      const loudness = volume(ctx, 0);
      // The rise is linear because an exponential one cannot start from 0. It takes 0.02 seconds,
      // so the horn begins without a click.
      loudness.gain.setValueAtTime(0, start);
      loudness.gain.linearRampToValueAtTime(0.2, start + 0.02);
      loudness.gain.exponentialRampToValueAtTime(SILENCE, start + length);
      loudness.connect(ctx.destination);
      for (const source of [oscillator(ctx, 'sawtooth', 415), oscillator(ctx, 'square', 520)]) {
        source.connect(loudness);
        source.start(start);
        source.stop(start + length);
      }
    };
    // Two blasts: the first ends at 0.09 seconds, the second runs from 0.13 to 0.29.
    blast(ctx.currentTime, 0.09);
    blast(ctx.currentTime + 0.13, 0.16);
  }

  playHopWhoosh(): void {
    this.#playEffect({ frequency: 140, glideTo: 620, glide: 0.22, level: 0.22, fade: 0.25, stop: 0.26 });
  }

  playCoinDing(): void {
    this.#playEffect({ frequency: 987.77, jumpTo: 1318.51, level: 0.15, fade: 0.18, stop: 0.2 });
  }

  playMagnetHum(): void {
    this.#playEffect({ wave: 'sawtooth', frequency: 220, glideTo: 550, glide: 0.25, level: 0.16, fade: 0.3, stop: 0.32 });
  }

  playPotholeImpact(): void {
    this.#playEffect({ frequency: 120, glideTo: 28, glide: 0.22, level: 0.35, fade: 0.25, stop: 0.26 });
  }

  playCrashImpact(): void {
    const ctx = this.#audible();
    if (!ctx) return;
    // The noise itself dies down, to about 4% at its end, on top of the fade that follows it.
    const crash = noise(ctx, 0.25, (part) => Math.exp(-part / 0.3));
    crash
      .connect(filter(ctx, 'highpass', 800))
      .connect(fading(ctx, ctx.currentTime, 0.35, 0.28))
      .connect(ctx.destination);
    crash.start();
  }

  playFuelPickup(): void {
    // Four rising notes, 0.05 seconds apart. Each lasts 0.2, so they overlap.
    for (const [index, frequency] of [523.25, 659.25, 783.99, 1046.5].entries()) {
      this.#playEffect({ wave: 'triangle', frequency, level: 0.12, fade: 0.18, stop: 0.2 }, 0.05 * index);
    }
  }

  playVulcanizerRepair(): void {
    const ctx = this.#audible();
    if (!ctx) return;
    const wrench = noise(ctx, 0.4);
    wrench
      .connect(filter(ctx, 'bandpass', 2800, 2))
      .connect(fading(ctx, ctx.currentTime, 0.2, 0.4))
      .connect(ctx.destination);
    wrench.start();
  }

  /** Until the next `updateEngine`. */
  stopEngine(): void {
    // Sets the gain at once and ends the gradual change from the last `updateEngine`. The
    // oscillators keep running, as they could not be started again.
    for (const channel of [this.turbineGain, this.driftGain]) channel?.gain.setValueAtTime(0, channel.context.currentTime);
  }

  /** Silences the engine and the radio. Sounds that have started play out. */
  stopAll(): void {
    this.stopEngine();
    this.#stopRadio();
  }

  setMuted(isMuted: boolean): void {
    // Set first, because `startRadioPlayback` reads it. Unmuting brings the radio back; the engine
    // waits for the next `updateEngine`.
    this.isMuted = isMuted;
    if (isMuted) this.stopAll();
    else this.startRadioPlayback();
  }

  /** The context while it can be heard. A suspended one would collect sounds and play them all at once when it resumes. */
  #audible(): AudioContext | undefined {
    return this.isMuted || this.ctx?.state !== 'running' ? undefined : this.ctx;
  }

  #playEffect(tone: Tone, delay = 0): void {
    const ctx = this.#audible();
    if (ctx) play(ctx, ctx.destination, ctx.currentTime + delay, tone);
  }

  /**
   * Does not ask whether the context can be heard: `tickRadioBeat` does so before it calls a
   * pattern.
   */
  #playOnRadio(time: number, tone: Tone): void {
    if (this.ctx && this.radioGain) play(this.ctx, this.radioGain, time, tone);
  }

  #stopRadio(): void {
    clearInterval(this.radioBeatInterval);
    this.radioBeatInterval = undefined;
  }
}

/** Lives as long as the page: browsers allow few audio contexts. */
export const gameAudio = new GameAudioEngine();
