import { isIPv6 } from 'node:net';
import type { Request } from 'express';

/**
 * The address that limits count a request under. Behind a proxy that `TRUSTED_PROXIES` names, it is the one that the proxy
 * forwarded. A whole IPv6 /48 counts as one client: providers assign up to that much to one customer, and where they assign less,
 * neighbours share a limit as they do behind one IPv4 address.
 */
export function clientOf({ ip = '' }: Pick<Request, 'ip'>): string {
  const address = ip.replace(/^::ffff:(?=\d+\.)/i, '');
  if (!isIPv6(address)) return address;
  const [start = [], end = []] = address.split('::').map((part) => part.split(':').filter(Boolean));
  const zeros = Array(Math.max(0, 8 - start.length - end.length)).fill('0');
  return [...start, ...zeros, ...end].slice(0, 3).join(':');
}
