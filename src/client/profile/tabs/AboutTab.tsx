/*
 * Shows a profile's name, bio, category, location and website as plain read-only details, straight
 * from the profile it is given.
 */
import { Globe, Info } from 'lucide-react';
import { ExternalLink, FigureTiles } from '#/client/kit/index.ts';
import { type Profile, websiteUrl } from '../profile.ts';

/**
 * The fallbacks use ||, so an empty string is treated like a missing value. The website has no
 * fallback text: its row is left out. The link shows the website as entered, while its target goes
 * through websiteUrl.
 */
export function AboutTab({ profile: { name, bio, category, location, website } }: { profile: Profile }) {
  return (
    <section className="surface m-4 p-5">
      <h2 className="flex items-center gap-2 font-extrabold text-white">
        <Info aria-hidden size={18} className="shrink-0 text-amber" />
        <span className="truncate">About {name || 'this creator'}</span>
      </h2>
      <p dir="auto" className="mt-2 whitespace-pre-line text-soft">
        {bio || 'This creator has not added a bio yet.'}
      </p>
      <FigureTiles figures={{ Category: category || 'Not added', Location: location || 'Not added' }} className="mt-4" />
      {website && (
        <p className="mt-4 flex items-center gap-2 *:last:truncate">
          <Globe aria-hidden size={16} className="shrink-0 text-muted" />
          <ExternalLink href={websiteUrl(website)}>{website}</ExternalLink>
        </p>
      )}
    </section>
  );
}
