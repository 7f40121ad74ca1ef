/*
 * Lays out the part of a profile under the header: details, action buttons, the highlight and the
 * tabs. The props meant for the tabs are collected in one object and handed on whole, and the
 * profile and posts are also read from it here. The own profile passes its buttons as children.
 */
import { Globe, MapPin } from 'lucide-react';
import type { ReactNode } from 'react';
import { Avatar, ExternalLink } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';
import { openPostById } from '#/services/state/openPostById.ts';
import { type Profile, websiteUrl, withoutScheme } from '../profile.ts';
import { ProfileTabs, type ProfileTabsProps } from '../tabs/ProfileTabs.tsx';
import { thumbnailOf } from '../tabs/postLists.ts';

/** Everything below the header. `children` are the action buttons. */
export function ProfileBody({ children, ...tabs }: ProfileTabsProps & { children: ReactNode }) {
  const { profile, posts } = tabs;
  // The first post of the list is taken as the newest, so the highlight depends on the order of
  // the list. With no list or an empty one this is undefined: the circle shows the avatar, and a
  // tap gives a notice instead of opening a post.
  const newest = posts.list?.[0];
  return (
    <>
      <div className="px-5 pt-3 pb-2">
        <Details profile={profile} />
        <div className="mt-4 flex flex-wrap gap-2 *:px-3">{children}</div>
        <button
          type="button"
          onClick={() => (newest ? openPostById(newest.id) : notify('No highlights yet', 'info'))}
          className="mt-4 grid justify-items-center gap-1 rounded-card text-xs font-semibold text-soft"
        >
          <span className="flex rounded-full p-[3px] ring-[1.5px] ring-white/20 ring-inset">
            <Avatar src={(newest && thumbnailOf(newest)) || profile.avatar} size={56} />
          </span>
          Highlight
        </button>
      </div>
      <ProfileTabs {...tabs} />
    </>
  );
}

/**
 * Each detail appears only if it has a value. The row under the bio hides itself when it has no
 * children, so its top margin leaves no gap.
 */
function Details({ profile: { bio, category, location, website } }: { profile: Profile }) {
  // The category pattern is anchored at both ends and ignores case. It hides an empty category,
  // "Creator" and "USER", but "Creator of maps" still gets its label. The bio keeps its own line
  // breaks through `whitespace-pre-line`.
  return (
    <>
      {bio && (
        <p dir="auto" className="whitespace-pre-line text-white">
          {bio}
        </p>
      )}
      <div className="mt-2.5 flex flex-wrap items-center gap-x-4 gap-y-1.5 text-sm text-muted empty:hidden">
        {!/^(|creator|user)$/i.test(category) && (
          <span className="max-w-full truncate rounded-full bg-amber/12 px-2.5 py-1 font-bold text-amber">{category}</span>
        )}
        {location && (
          <span className="flex min-w-0 items-center gap-1">
            <MapPin aria-hidden size={15} className="shrink-0" />
            <span dir="auto" className="truncate">
              {location}
            </span>
          </span>
        )}
        {website && (
          <span className="flex min-w-0 items-center gap-1 *:last:truncate">
            <Globe aria-hidden size={15} className="shrink-0" />
            <ExternalLink href={websiteUrl(website)}>{withoutScheme(website)}</ExternalLink>
          </span>
        )}
      </div>
    </>
  );
}
