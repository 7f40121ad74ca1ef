import { useState } from 'react';
import { centreInRow, cx, OverlaySlot, onDemand } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { notify, storedText, useStore } from '#/services/lib/index.ts';
import { overlays } from '#/services/state/overlays.ts';
import type { BannerCategory } from './CategoryBanner.tsx';
import { FOR_YOU, REEL_CATEGORIES } from './feedReels.ts';
import { reelsScreen, selectCategory, useReelFlag } from './reelsScreen.ts';

const CategoryBanner = onDemand(() => import('./CategoryBanner.tsx'));

/** True once per account and category, and always if storage is unavailable. */
function shouldShowCategoryBanner(category: BannerCategory): boolean {
  const seen = storedText(`kelumi_reels_category_banner_seen:${currentUserId() || 'guest'}:${category.toLowerCase()}`);
  if (seen.read() === '1') return false;
  seen.write('1');
  return true;
}

/** Visible while the reel is paused or a chip has keyboard focus, and in an empty category, which has nothing to pause. */
export function CategoryChips({ activeReelId }: { activeReelId: string | undefined }) {
  const activeCategory = useStore(reelsScreen, (state) => state.activeCategory);
  const isRecording = useStore(reelsScreen, (state) => state.reactionTarget !== null);
  const hasComments = useStore(overlays, (state) => state.commentsPost !== null);
  const isPaused = useReelFlag('userPausedReels', activeReelId);
  const isShown = (activeReelId ? isPaused : activeCategory !== FOR_YOU) && !hasComments && !isRecording;
  const [banner, setBanner] = useState<BannerCategory | null>(null);
  const closeBanner = () => setBanner(null);

  const select = (category: string) => {
    selectCategory(category);
    if ((category === 'Military' || category === 'Science') && shouldShowCategoryBanner(category)) setBanner(category);
    notify(`Category: ${category}`, 'success', { subject: 'reel-category' });
  };

  return (
    <>
      <nav
        aria-label="Reel categories"
        className={cx(
          'scroll-row absolute inset-x-0 top-[env(safe-area-inset-top)] z-10 justify-center-safe gap-1.5 px-3 py-3 transition-opacity duration-200',
          !isShown && 'pointer-events-none opacity-0 has-focus-visible:opacity-100',
        )}
      >
        {REEL_CATEGORIES.map((category) => (
          <button
            key={category}
            ref={category === activeCategory ? centreInRow : undefined}
            id={`reel_cat_${category.replace(/\s+/g, '_')}`}
            type="button"
            aria-pressed={category === activeCategory}
            onClick={() => select(category)}
            className={cx(
              'touch-target h-9 shrink-0 rounded-full px-3 transition duration-150 active:scale-95',
              category === activeCategory ? 'bg-white text-ground' : 'glass',
              category === FOR_YOU || category === 'Following' ? 'text-sm font-extrabold' : 'text-xs font-semibold',
            )}
          >
            {category}
          </button>
        ))}
      </nav>
      <OverlaySlot silent open={banner} onClose={closeBanner}>
        {(isOpen, category) => <CategoryBanner key={category} category={category} isOpen={isOpen} onClose={closeBanner} />}
      </OverlaySlot>
    </>
  );
}
