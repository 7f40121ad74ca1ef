/** The default bio, made from a randomly picked interest. */
export function buildLegendBio(interests?: unknown, creatorInterests?: unknown): string {
  const clean = (list: unknown) =>
    (Array.isArray(list) ? list : [])
      .filter((item) => typeof item !== 'object')
      .map((item) => String(item).trim())
      .filter((item) => item && item.toLowerCase() !== 'something else');
  const own = clean(interests);
  const pool = own.length > 0 ? own : clean(creatorInterests);
  const chosen = pool[Math.floor(Math.random() * pool.length)];
  return chosen ? `A ${chosen.toLowerCase()} legend has arrived` : 'A legend has arrived';
}

/** Matches the default bio of older accounts, such as "Feeling happy on Kelumi". */
export const isOldMoodBio = (bio: string): boolean => /^feeling\s.*\son\s+kelumi\.?$/is.test(bio);

/** The bio to show. The default replaces one that was never written or that an older version generated, but not one that was cleared. */
export function shownBio(bio: string | null | undefined, interests?: unknown, creatorInterests?: unknown): string {
  const written = bio?.trim();
  return written === undefined || isOldMoodBio(written) ? buildLegendBio(interests, creatorInterests) : written;
}
