import { currentUserId, onAccountChange } from './accountScope.ts';
import { storedText } from './lib/index.ts';

function storedKeys(): string[] {
  try {
    return Object.keys(window.localStorage);
  } catch {
    return [];
  }
}

function move(from: string, to: string): void {
  const source = storedText(from);
  storedText(to).write(source.read());
  source.remove();
}

/**
 * What is stored under keys that begin with these names is always that of whoever is here. The others' waits under the
 * same keys with a colon and the user's id. `reload` runs once it has been exchanged.
 */
export function keepPerAccount(names: [string, ...string[]], reload: () => void): void {
  const owner = storedText(`${names[0]}:owner`);

  onAccountChange(() => {
    const previous = owner.read();
    const user = currentUserId() || 'guest';
    // What nobody has claimed yet goes to the first who signs in.
    if (previous && previous !== user) {
      const keys = storedKeys().filter((key) => names.some((name) => key.startsWith(name)));
      for (const key of keys) if (!key.includes(':')) move(key, `${key}:${previous}`);
      for (const key of keys) if (key.endsWith(`:${user}`)) move(key, key.slice(0, -user.length - 1));
    }
    if (previous || user !== 'guest') owner.write(user);
    reload();
  });
}
