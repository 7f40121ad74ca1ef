/*
 * Provides the parts of a profile page that need no account data: the top bar, the grey shapes
 * shown during loading, and a dimmed sample page for guests. The loading and guest pages both
 * reuse `TopBar`, and `ProfileSkeleton` ends with the same `GridSkeleton` that can be used alone.
 */
import { ChevronLeft, UserRound } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button, IconButton, Skeleton } from '#/client/kit/index.ts';
import { closeProfile } from '#/services/state/navigation.ts';
import { Counter } from './Counters.tsx';

/**
 * Back stays on the left and `children` are pushed to the right edge. The top padding adds the
 * device's safe area to a fixed 0.75rem, so with an inset of 2rem the bar starts 2.75rem down and
 * clears a notch.
 */
export function TopBar({ finish, children }: { finish?: string; children?: ReactNode }) {
  return (
    <div className="relative z-10 flex justify-between px-4 pt-[calc(env(safe-area-inset-top)+0.75rem)]">
      <IconButton label="Back" icon={ChevronLeft} variant="soft" className={finish} onClick={closeProfile} />
      {children}
    </div>
  );
}

/**
 * Three tiles fill one row of the three-column grid.
 */
export function GridSkeleton() {
  return (
    <div className="grid grid-cols-3 gap-0.5 pt-0.5">
      {[1, 2, 3].map((tile) => (
        <Skeleton key={tile} className="aspect-3/4" />
      ))}
    </div>
  );
}

/**
 * The shapes stand where the name, handle, counters, picture, bio and buttons would be, which
 * limits the jump when the content arrives. The `status` role and its label give screen readers a
 * text, as the shapes have none.
 */
export function ProfileSkeleton() {
  return (
    <div>
      <TopBar />
      <div role="status" aria-label="Loading profile" className="px-5 pt-4 pb-8">
        <div className="flex items-center gap-4">
          <div className="grid flex-1 gap-3">
            <Skeleton className="h-7 w-44 rounded-full" />
            <Skeleton className="h-4 w-24 rounded-full" />
            <Skeleton className="h-9 w-52 rounded-full" />
          </div>
          <Skeleton className="size-24 rounded-full" />
        </div>
        <Skeleton className="mt-6 h-4 w-4/5 rounded-full" />
        <Skeleton className="mt-8 h-11 rounded-full" />
      </div>
      <GridSkeleton />
    </div>
  );
}

/** An empty profile behind the sign-up sheet. */
export function GuestProfile() {
  // `inert` takes the whole subtree out of focus order, clicks and the accessibility tree. The
  // Back, Edit and Share buttons are therefore only scenery and need no handlers of their own.
  return (
    <div inert className="blur-[3px]">
      <TopBar />
      <div className="px-5 pt-4 pb-8">
        <div className="flex items-center justify-between">
          <div className="flex gap-6">
            {['Following', 'Followers', 'Likes'].map((label) => (
              <Counter key={label} label={label} value="0" />
            ))}
          </div>
          <span
            role="img"
            aria-label="Guest profile placeholder"
            className="grid size-24 place-items-center rounded-full bg-raised text-muted"
          >
            <UserRound size={44} />
          </span>
        </div>
        <div className="mt-6 flex gap-2 *:flex-1">
          <Button>Edit profile</Button>
          <Button>Share profile</Button>
        </div>
      </div>
      <div className="grid grid-cols-3 gap-0.5">
        {[1, 2, 3, 4, 5, 6].map((tile) => (
          <div key={tile} className="aspect-3/4 bg-panel" />
        ))}
      </div>
    </div>
  );
}
