import { Skeleton, Spinner } from '#/client/kit/index.ts';

const round = (size: string) => `${size} shrink-0 rounded-full`;

function SkeletonCard() {
  return (
    <div aria-hidden className="px-4 py-3">
      <div className="flex items-center gap-3">
        <Skeleton className={round('size-11')} />
        <div className="flex-1 space-y-2">
          <div className="flex items-center gap-1.5">
            <Skeleton className="h-3.5 w-28 rounded-full" />
            <Skeleton className="h-3 w-16 rounded-full" />
            <span className="size-1 rounded-full bg-raised" />
            <Skeleton className="h-3 w-6 rounded-full" />
          </div>
          <Skeleton className="h-3 w-24 rounded-full" />
        </div>
        <span className="flex size-9 items-center justify-center gap-0.5 rounded-full bg-card">
          {['a', 'b', 'c'].map((dot) => (
            <span key={dot} className="size-1 rounded-full bg-raised" />
          ))}
        </span>
      </div>
      <div className="mt-3 flex items-end gap-3">
        <div className="relative flex-1">
          <Skeleton className="aspect-4/5 w-full rounded-media" />
          <span className="absolute inset-0 grid place-items-center text-muted">
            <Spinner size={22} />
          </span>
        </div>
        <div className="flex w-11 flex-col items-center gap-4 pb-2">
          {['like', 'repost', 'views'].map((action) => (
            <div key={action} className="flex flex-col items-center gap-1.5">
              <Skeleton className={round('size-7')} />
              <Skeleton className="h-2 w-6 rounded-full" />
            </div>
          ))}
          <Skeleton className="size-9 rounded-full ring-2 ring-raised" />
        </div>
      </div>
      <div className="mt-3 flex items-center justify-between">
        <div className="flex items-center">
          {['a', 'b', 'c'].map((liker) => (
            <Skeleton key={liker} className="-mr-1.5 size-6 rounded-full ring-2 ring-ground" />
          ))}
          <Skeleton className="ml-4 h-3 w-20 rounded-full" />
        </div>
        <Skeleton className="h-3 w-24 rounded-full" />
      </div>
      <div className="mt-3 flex items-center gap-3">
        <Skeleton className="h-10 w-28 rounded-full" />
        <div className="flex h-10 flex-1 items-center justify-end rounded-full bg-card pr-1.5">
          <Skeleton className={round('size-7')} />
        </div>
        <Skeleton className={round('size-8')} />
      </div>
    </div>
  );
}

const KEYS = ['feed-skeleton-1', 'feed-skeleton-2'];

/** Placeholder for one or two loading post cards. */
export function FeedSkeleton({ count = 1 }: { count?: 1 | 2 }) {
  return KEYS.slice(0, count).map((key) => <SkeletonCard key={key} />);
}
