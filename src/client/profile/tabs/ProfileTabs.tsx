/*
 * Shows the sections of a profile behind a row of tabs, with a longer row for the user's own
 * profile. ProfileTabs holds the chosen tab, reports it to the navigation state and renders one
 * section at a time. The posts, original sounds and requotes are derived from the list passed in,
 * while the saved and liked posts come from the shared engagement store, which their tabs ask to
 * load on mount and again on each update signal.
 */
import { Bookmark, Heart, Image, LayoutGrid, Repeat2, Video } from 'lucide-react';
import { useEffect, useState } from 'react';
import { cx, EmptyState, OverlaySlot, onDemand, Tabs } from '#/client/kit/index.ts';
import { useSignal, useStore } from '#/services/lib/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { bookmarksUpdated, engagement, likesUpdated, loadLikedPosts, loadSavedPosts } from '#/services/state/engagement.ts';
import { homeFeed } from '#/services/state/homeFeed.ts';
import { navigation, noteProfileSection, type ProfileSection } from '#/services/state/navigation.ts';
import { GridSkeleton } from '../page/placeholders.tsx';
import type { Profile } from '../profile.ts';
import { savedPostsRequested } from '../settings/drawer.ts';
import { useSoundPreview } from '../useAudioPreview.ts';
import { AboutTab } from './AboutTab.tsx';
import { CommentsTab } from './CommentsTab.tsx';
import { LoadFailed } from './listStates.tsx';
import { PostGrid } from './PostGrid.tsx';
import { isRequote, originalSounds, requotesOf, videoOf } from './postLists.ts';
import { OriginalSounds, SavedSounds } from './SoundsTab.tsx';
import type { Posts } from './usePosts.ts';

/**
 * Imported on demand, so the viewer and the feed card it uses are not among this module's static
 * imports.
 */
const PostViewer = onDemand(() => import('./PostViewer.tsx'));

const OWN_TABS: ProfileSection[] = ['posts', 'sounds', 'saved', 'comments', 'requotes', 'likes', 'about'];
/**
 * Leaves posts, sounds, comments, requotes and about, in the same order as on the user's own
 * profile.
 */
const PUBLIC_TABS = OWN_TABS.filter((tab) => tab !== 'saved' && tab !== 'likes');

export interface ProfileTabsProps {
  profile: Profile;
  posts: Posts;
  isOwn: boolean;
}

export function ProfileTabs({ profile, posts, isOwn }: ProfileTabsProps) {
  // Read once on mount, so that the profile reopens on the section noted last. Later changes run
  // the other way, from the tab to the navigation state.
  const [tab, setTab] = useState(() => navigation.get().profileSection ?? 'posts');
  useEffect(() => noteProfileSection(tab), [tab]);
  // Other profiles ignore the request.
  useSignal(savedPostsRequested, () => isOwn && setTab('saved'));
  // Kept here, so that a sound plays on while another tab is shown.
  const preview = useSoundPreview();

  // The order matters. The branches above the check of posts.list do not need the list and work
  // while it is loading or has failed; those below rely on it being there.
  const content = () => {
    if (tab === 'saved') return <SavedTab />;
    if (tab === 'likes') return <LikesTab />;
    if (tab === 'comments') return <CommentsTab creatorId={profile.id} />;
    if (tab === 'about') return <AboutTab profile={profile} />;
    if (tab === 'sounds' && isOwn) return <SavedSounds preview={preview} />;
    // A list that is present is shown even if hasFailed is set. Without one, a failure offers a
    // retry and anything else counts as loading.
    if (!posts.list) return posts.hasFailed ? <LoadFailed title="Could not load these posts." onRetry={posts.reload} /> : <GridSkeleton />;
    if (tab === 'sounds') return <OriginalSounds sounds={originalSounds(profile, posts.list)} preview={preview} />;
    if (tab === 'requotes') return <RequotesTab profile={profile} posts={posts.list} />;
    return (
      <PostGrid
        posts={posts.list.filter((post) => !isRequote(post))}
        figure="views"
        iconOf={(post) => (videoOf(post) ? Video : Image)}
        empty={<EmptyState icon={LayoutGrid} title="No contents found in this category yet" />}
      />
    );
  };

  return (
    <Tabs<ProfileSection>
      label="Profile sections"
      tabs={(isOwn ? OWN_TABS : PUBLIC_TABS).map((value) => ({ value, label: value }))}
      value={tab}
      onChange={setTab}
      className={cx(
        'pb-6 **:[[role=tab]]:text-xs **:[[role=tab]]:tracking-wide **:[[role=tab]]:uppercase **:[[role=tabpanel]]:min-h-80',
        // Five tabs fit on a phone. Seven keep their padding there, so that a cut-off label shows that the row scrolls.
        isOwn ? 'min-[30rem]:**:[[role=tab]]:px-1.5' : '**:[[role=tab]]:px-2',
      )}
    >
      {content()}
    </Tabs>
  );
}

function SavedTab() {
  // Filtering by bookmarkedIds makes a post vanish as soon as its id leaves the set, even while
  // savedPosts still contains it.
  const posts = useStore(engagement, ({ savedPosts, bookmarkedIds }) => savedPosts.filter(({ id }) => bookmarkedIds.has(id)));
  // The void drops the promise, because an effect may return only a cleanup function or nothing.
  useEffect(() => void loadSavedPosts(), []);
  useSignal(bookmarksUpdated, loadSavedPosts);
  const [viewer, setViewer] = useState<{ post: FeedPost; isOpen: boolean }>();
  // Closing clears only the flag and keeps the post, so that the viewer still has something to
  // show while isOpen is false.
  const close = () => setViewer(viewer && { ...viewer, isOpen: false });
  return (
    <>
      <PostGrid
        posts={posts}
        iconOf={() => Bookmark}
        onOpen={(post) => setViewer({ post, isOpen: true })}
        empty={<EmptyState icon={Bookmark} title="Your saved items list is empty" />}
      />
      <OverlaySlot open={viewer?.isOpen ?? false} onClose={close}>
        {(isOpen) => viewer && <PostViewer open={isOpen} onClose={close} initialPost={viewer.post} />}
      </OverlaySlot>
    </>
  );
}

function LikesTab() {
  // Filtered by id for the same reason as the saved posts: an unliked post goes without waiting
  // for a reload.
  const posts = useStore(engagement, ({ likedPosts, likedIds }) => likedPosts.filter(({ id }) => likedIds.has(id)));
  useEffect(() => void loadLikedPosts(), []);
  useSignal(likesUpdated, loadLikedPosts);
  return <PostGrid posts={posts} iconOf={() => Heart} empty={<EmptyState icon={Heart} title="Your liked contents list is empty" />} />;
}

/**
 * Home's requotes are added to the profile's posts, so one that is only in the feed is listed as
 * well. The same post may be in both lists; requotesOf picks those of this profile and lists a
 * repeated one once.
 */
function RequotesTab({ profile, posts }: { profile: Profile; posts: FeedPost[] }) {
  const feedPosts = useStore(homeFeed, (state) => state.posts.filter(isRequote));
  return (
    <PostGrid
      posts={requotesOf(profile, [...posts, ...feedPosts])}
      iconOf={() => Repeat2}
      empty={
        <EmptyState icon={Repeat2} title="No requotes yet">
          Posts and comments you requote will appear here.
        </EmptyState>
      }
    />
  );
}
