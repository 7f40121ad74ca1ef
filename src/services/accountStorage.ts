import { currentUserId, initPerAccount } from './accountScope.ts';
import { storedKeys, storedText } from './lib/index.ts';

function move(from: string, to: string): void {
  const source = storedText(from);
  const value = source.read();
  // Removed first, because storage may not have room for two copies.
  source.remove();
  storedText(to).write(value);
}

/**
 * Keeps localStorage keys that start with one of `names` separate per user. The plain keys always hold the current user's data;
 * other users' data is parked under "<key>:<user id>". `reload` runs after each swap, and immediately if the identity is already
 * known.
 */
export function keepPerAccount(names: [string, ...string[]], reload: () => void): void {
  const owner = storedText(`${names[0]}:owner`);

  initPerAccount(() => {
    const previous = owner.read();
    const user = currentUserId() || 'guest';
    // Data without an owner goes to the first user who signs in.
    if (previous && previous !== user) {
      const keys = storedKeys().filter((key) => names.some((name) => key.startsWith(name)));
      for (const key of keys) if (!key.includes(':')) move(key, `${key}:${previous}`);
      for (const key of keys) if (key.endsWith(`:${user}`)) move(key, key.slice(0, -user.length - 1));
    }
    if (previous || user !== 'guest') owner.write(user);
    reload();
  });
}
