// Preloaded into the host. Reports its processor time, and how busy its event loop is, whenever the benchmark asks.
import { performance } from 'node:perf_hooks';

export interface HostUsage {
  cpuMs: number;
  /** The time in which the event loop did not wait for events. It includes waiting for the disk. */
  busyMs: number;
  clockMs: number;
}

process.on('message', () => {
  const { user, system } = process.cpuUsage();
  const usage: HostUsage = {
    cpuMs: (user + system) / 1000,
    busyMs: performance.eventLoopUtilization().active,
    clockMs: performance.now(),
  };
  process.send?.(usage);
});
