/*
 * Builds the walkers once, when the module loads, as a body with a separate leg and arm for each
 * type. Bodies stand with y = 0 on the ground and face +z, and the joints are measured from that
 * same origin. The limbs are not merged into the body, so whoever assembles a walker can place one
 * limb model at both mirrored joints and turn it there.
 */
import type { WalkerRecord } from '../rules/run.ts';
import { Model, type Triple } from './model.ts';

/** A walker. The limbs are modelled hanging from their joint, so that they can swing. */
export interface Person {
  body: Model;
  /**
   * Its length matches the height of the hip, give or take a centimetre, so that the foot reaches
   * the ground. Change both together.
   */
  leg: Model;
  arm: Model;
  /** The joints of the left limbs, on +x. The right ones mirror them. */
  hip: Triple;
  shoulder: Triple;
}

const SKINS = { dark: '#4a2a1a', warm: '#6b3f28' };

function limb(cloth: string, end: string, width: number, length: number): Model {
  // The cloth covers 0 to 0.72 of the length and the end 0.70 to 1, so the two overlap and no gap
  // shows. A leg of 0.75 ends exactly 0.75 below its joint.
  return new Model()
    .box(cloth, [width, length * 0.72, width * 1.1], [0, length * -0.36, 0])
    .box(end, [width * 0.8, length * 0.3, width * 0.9], [0, length * -0.85, 0.01]);
}

/** Carries a tray of goods on the head and sells them to drivers. */
function buildFoodHawker(): Person {
  const body = new Model()
    .tube('#f97316', 0.3, 0.55, [0, 0.95, 0], { sides: 8, taper: 0.72 })
    .tube('#fde68a', 0.24, 0.5, [0, 1.38, 0], { sides: 8, taper: 0.85 })
    .box('#db2777', [0.1, 0.34, 0.3], [0.31, 1.02, 0.04])
    .box('#db2777', [0.05, 0.62, 0.26], [0.1, 1.38, 0], [0, 0, 0.55])
    .ball(SKINS.dark, 0.165, [0, 1.82, 0])
    .ball('#be123c', [0.185, 0.1, 0.185], [0, 1.94, 0])
    .tube('#e7e5e4', 0.62, 0.06, [0, 2.08, 0], { sides: 14, taper: 1.08 });
  const goods = ['#f59e0b', '#ef4444', '#22c55e', '#2563eb'];
  // Six goods stand in a circle, 60 degrees apart, with their undersides at 2.11, the top of the
  // tray. With four colours, the last two repeat the first two.
  for (let place = 0; place < 6; place += 1) {
    const angle = (place / 6) * Math.PI * 2;
    body.tube(goods[place % goods.length] as string, 0.12, 0.26, [Math.cos(angle) * 0.4, 2.24, Math.sin(angle) * 0.4], {
      sides: 6,
      taper: 0.8,
    });
  }
  body.box('#a5f3fc', [0.34, 0.3, 0.34], [0, 2.26, 0], [0, 0.4, 0]);
  return {
    body,
    leg: limb('#1e3a8a', SKINS.dark, 0.16, 0.75),
    arm: limb('#fde68a', SKINS.dark, 0.12, 0.62),
    hip: [0.12, 0.76, 0],
    shoulder: [0.3, 1.6, 0],
  };
}

function buildPedestrian(isInAgbada = true): Person {
  if (isInAgbada) {
    const robe = '#7c3aed';
    // The hem of the robe hangs at 0.4, below the hip at 0.5, and hides the tops of the legs. The
    // pane leans back by 0.22 to follow the slope of the cloth.
    const body = new Model()
      .tube(robe, 0.56, 1.12, [0, 0.96, 0], { sides: 9, taper: 0.5 })
      .tube('#fbbf24', 0.29, 0.05, [0, 1.5, 0], { sides: 9 })
      .pane('#fbbf24', 0.2, 0.5, [0, 1.18, 0.43], [-0.22, 0, 0])
      .ball(SKINS.warm, 0.17, [0, 1.74, 0])
      .tube(robe, 0.18, 0.18, [0.02, 1.9, 0], { sides: 8, taper: 0.8, turn: [0, 0, -0.15] });
    return {
      body,
      leg: limb(robe, '#f5f5f4', 0.17, 0.5),
      arm: limb(robe, SKINS.warm, 0.26, 0.72),
      hip: [0.14, 0.5, 0],
      shoulder: [0.38, 1.44, 0],
    };
  }
  const body = new Model()
    .box('#0284c7', [0.44, 0.62, 0.26], [0, 1.16, 0])
    .box('#e0f2fe', [0.45, 0.08, 0.27], [0, 1.2, 0])
    .ball(SKINS.dark, 0.165, [0, 1.66, 0])
    .ball('#18181b', [0.175, 0.1, 0.175], [0, 1.76, -0.02]);
  return {
    body,
    leg: limb('#1f2937', '#e4e4e7', 0.18, 0.86),
    arm: limb('#0284c7', SKINS.dark, 0.12, 0.64),
    hip: [0.12, 0.86, 0],
    shoulder: [0.28, 1.42, 0],
  };
}

/**
 * The key type makes the compiler ask for an entry when a new walker type is added.
 */
export const PEOPLE: Record<WalkerRecord['type'], Person> = {
  hawker_food: buildFoodHawker(),
  citizen_agbada: buildPedestrian(true),
  citizen_casual: buildPedestrian(false),
};
