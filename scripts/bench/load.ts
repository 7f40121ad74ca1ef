// The HTTP client of the benchmark. The host and the bare server are both measured with it.
import { Agent, request } from 'node:http';
import { brotliDecompressSync } from 'node:zlib';

export interface BenchRequest {
  method: string;
  path: string;
  token?: string;
  body?: object;
  headers?: Record<string, string>;
  signal?: AbortSignal;
}

const CONNECTIONS = 8;
const keptConnections = new Agent({ keepAlive: true, maxSockets: CONNECTIONS });

/** Returns the response body. Rejects on any status but 2xx, so that an error is never timed as a fast response. */
export function send(port: number, { method, path, token, body, signal, ...more }: BenchRequest, agent = keptConnections): Promise<Buffer> {
  const headers = {
    ...more.headers,
    ...(token && { Authorization: `Bearer ${token}` }),
    ...(body && { 'Content-Type': 'application/json' }),
  };
  return new Promise((resolve, reject) => {
    request({ agent, host: '127.0.0.1', port, method, path, headers, signal }, (response) => {
      const chunks: Buffer[] = [];
      response.on('data', (chunk) => chunks.push(chunk)).on('error', reject);
      response.on('end', () => {
        const { statusCode = 0, headers } = response;
        const bytes = Buffer.concat(chunks);
        const content = headers['content-encoding'] === 'br' ? brotliDecompressSync(bytes) : bytes;
        if (statusCode >= 200 && statusCode < 300) resolve(content);
        else reject(new Error(`${method} ${path} returned ${statusCode}: ${content}`));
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
