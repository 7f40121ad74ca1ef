/**
 * The client that limits count a network address under. A whole IPv6 /48 counts as one: providers assign up to that much to one
 * customer, and where they assign less, neighbours share a limit as they do behind one IPv4 address.
 */
export function clientOf(ip = ''): string {
  const address = ip.replace(/^::ffff:(?=\d+\.)/i, '');
  if (!address.includes(':')) return address;
  const [start = [], end = []] = address.split('::').map((part) => part.split(':').filter(Boolean));
  const zeros = Array(Math.max(0, 8 - start.length - end.length)).fill('0');
  return [...start, ...zeros, ...end].slice(0, 3).join(':');
}
