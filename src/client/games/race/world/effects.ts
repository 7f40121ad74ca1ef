/*
 * Animates sparks and air streaks from two fixed pools, so nothing is allocated while the race
 * runs. burst() only starts sparks; update() must run on every frame to move them, shrink them and
 * write their matrices. Streaks need no trigger, as they are recycled ahead of the vehicle
 * whenever it has passed them.
 */
import { BoxGeometry, Color, Group, InstancedMesh, Matrix4, MeshBasicMaterial, Quaternion, Vector3 } from 'three';

const SPARKS = 60;
const STREAKS = 26;

interface Spark {
  at: Vector3;
  velocity: Vector3;
  /** From 1 to 0. */
  life: number;
}

const CUBE = new BoxGeometry();
const sparkMaterial = new MeshBasicMaterial();
const streakMaterial = new MeshBasicMaterial({ color: '#fffbeb', transparent: true, opacity: 0.34, depthWrite: false });

const matrix = new Matrix4();
const scale = new Vector3();
const upright = new Quaternion();
const color = new Color();
const at = new Vector3();

/** Bursts of cubes, and streaks of air at high speed. Two draw calls. */
export class Effects extends Group {
  /**
   * With a life of 0 a spark has size 0, so it stays unseen until a burst claims it.
   */
  readonly #sparks: Spark[] = Array.from({ length: SPARKS }, () => ({ at: new Vector3(), velocity: new Vector3(), life: 0 }));
  /**
   * Starts far behind, so that the first update near the start line scatters them all ahead.
   */
  readonly #streaks = Array.from({ length: STREAKS }, () => new Vector3(0, 0, -100));
  readonly #sparkMesh = new InstancedMesh(CUBE, sparkMaterial, SPARKS);
  readonly #streakMesh = new InstancedMesh(CUBE, streakMaterial, STREAKS);
  #next = 0;

  constructor() {
    super();
    // Copies move on every frame, and bounds computed earlier would hide them wrongly.
    for (const mesh of [this.#sparkMesh, this.#streakMesh]) mesh.frustumCulled = false;
    // The first call creates the colour buffer, which then exists before any burst.
    for (let index = 0; index < SPARKS; index += 1) this.#sparkMesh.setColorAt(index, color.set('#fff'));
    this.add(this.#sparkMesh, this.#streakMesh);
  }

  burst(name: string, count: number, x: number, y: number, z: number, forward: number): void {
    color.set(name);
    for (let index = 0; index < count; index += 1) {
      const spark = this.#sparks[this.#next] as Spark;
      this.#sparkMesh.setColorAt(this.#next, color);
      // A ring: when all 60 are in use, the oldest spark is taken over.
      this.#next = (this.#next + 1) % SPARKS;
      spark.life = 1;
      spark.at.set(x, y, z);
      // Sideways up to 4.5 either way, upwards 2 to 8, and along the road from 3.2 below `forward`
      // to 4.8 above it.
      spark.velocity.set((Math.random() - 0.5) * 9, 2 + Math.random() * 6, forward + (Math.random() - 0.4) * 8);
    }
    if (this.#sparkMesh.instanceColor) this.#sparkMesh.instanceColor.needsUpdate = true;
  }

  /** `rush` is 0 below the speed at which the air shows, and 1 at top speed. */
  update(seconds: number, x: number, z: number, speed: number, rush: number): void {
    for (const [index, spark] of this.#sparks.entries()) {
      // A spark lasts 1 / 1.7, or about 0.59 seconds.
      spark.life = Math.max(0, spark.life - seconds * 1.7);
      spark.velocity.y -= 16 * seconds;
      spark.at.addScaledVector(spark.velocity, seconds);
      const size = 0.2 * spark.life;
      this.#sparkMesh.setMatrixAt(index, matrix.compose(spark.at, upright, scale.set(size, size, size)));
    }
    for (const [index, streak] of this.#streaks.entries()) {
      if (streak.z < z - 8) {
        // Beside and above the vehicle, never in front of the road.
        const side = index % 2 ? 1 : -1;
        streak.set(x + side * (3 + Math.random() * 7), 0.8 + Math.random() * 6, z + 25 + Math.random() * 50);
      }
      // Streaks also move towards the vehicle, so they pass at one and a half times its speed.
      streak.z -= speed * 0.5 * seconds;
      this.#streakMesh.setMatrixAt(index, matrix.compose(at.copy(streak), upright, scale.set(0.035, 0.035, 0.5 + 4.5 * rush)));
    }
    this.#sparkMesh.instanceMatrix.needsUpdate = true;
    this.#streakMesh.instanceMatrix.needsUpdate = true;
    // Positions are kept up even while hidden, so streaks are already in place when they show
    // again.
    this.#streakMesh.visible = rush > 0;
  }
}
