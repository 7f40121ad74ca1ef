// The HTTP client of the benchmark. The host and the bare server are both measured with it.
import { Agent, request } from 'node:http';

export interface BenchRequest {
  method: string;
  path: string;
  token?: string;
  body?: object;
}

const CONNECTIONS = 8;
const agent = new Agent({ keepAlive: true, maxSockets: CONNECTIONS });

/** Returns the response body. Rejects on any status but 2xx, so that an error is never timed as a fast response. */
export function send(port: number, { method, path, token, body }: BenchRequest): Promise<Buffer> {
  const headers = { ...(token && { Authorization: `Bearer ${token}` }), ...(body && { 'Content-Type': 'application/json' }) };
  return new Promise((resolve, reject) => {
    request({ agent, host: '127.0.0.1', port, method, path, headers }, (response) => {
      const chunks: Buffer[] = [];
      response.on('data', (chunk) => chunks.push(chunk)).on('error', reject);
      response.on('end', () => {
        const { statusCode = 0 } = response;
        if (statusCode >= 200 && statusCode < 300) resolve(Buffer.concat(chunks));
        else reject(new Error(`${method} ${path} returned ${statusCode}: ${Buffer.concat(chunks)}`));
      });
    })
      .on('error', reject)
      .end(body && JSON.stringify(body));
  });
}

/** Sends one request and resolves with its response. */
export type Target = () => Promise<unknown>;

/** The median milliseconds of each target, one request at a time. They take turns, so background load affects all alike. */
export async function medianLatencies(targets: Target[], durationMs: number): Promise<number[]> {
  const samples = targets.map((): number[] => []);
  const end = performance.now() + durationMs;
  for (let round = 0; round < 5 || performance.now() < end; round += 1) {
    for (const [index, target] of targets.entries()) {
      const start = performance.now();
      await target();
      samples[index]?.push(performance.now() - start);
    }
  }
  return samples.map((times) => times.sort((a, b) => a - b)[times.length >> 1] ?? Number.NaN);
}

export async function requestsPerSecond(target: Target, durationMs: number): Promise<number> {
  const start = performance.now();
  let completed = 0;
  const connection = async () => {
    for (; performance.now() - start < durationMs; completed += 1) await target();
  };
  await Promise.all(Array.from({ length: CONNECTIONS }, connection));
  return completed / ((performance.now() - start) / 1000);
}
