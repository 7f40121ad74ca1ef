/** Tells listeners in the order in which they came. One that fails does not keep the news from the others. */
export function createAnnouncer<News extends unknown[]>(failure: string) {
  type Listener = (...news: News) => void;
  const listeners = new Set<Listener>();
  const tell = (listener: Listener, news: News) => {
    try {
      listener(...news);
    } catch (error) {
      console.error(failure, error);
    }
  };
  return {
    announce(...news: News): void {
      for (const listener of [...listeners]) tell(listener, news);
    },
    /** Whoever comes late hears `missed` at once. Gives the function that ends it. */
    subscribe(listener: Listener, missed?: News): () => void {
      listeners.add(listener);
      if (missed) tell(listener, missed);
      return () => void listeners.delete(listener);
    },
  };
}
