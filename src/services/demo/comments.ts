/*
 * Builds the sample comment threads, keyed by the id of the post they belong to. `comment` makes
 * one complete record from a few arguments and takes the author's name and picture from the sample
 * creators. `thread` then links a post's comments and their replies to the post, so the data below
 * never repeats those ids. Everything is built once, when the module loads.
 */
import type { PostComment } from '../records.ts';
import { demoCreator } from './creators.ts';

/**
 * `replies` is restated so that nested threads are passed as whole comments, already built by
 * `comment`.
 */
type Overrides = Partial<PostComment> & { replies?: PostComment[] };

/**
 * The id gets the prefix `c_`, so 'drum_end' becomes 'c_drum_end'. `postId` stays empty until
 * `thread` sets it, so a comment made here is not complete on its own.
 */
function comment(
  id: string,
  author: string,
  commentText: string,
  timestamp: string,
  likesCount: number,
  more: Overrides = {},
): PostComment {
  // Name and avatar are copied now; a later change to the creator's record does not reach the
  // comment. An unknown author gets the demo account's name and avatar, while `authorId` keeps the
  // id that was passed.
  const { name, avatar } = demoCreator(author);
  return {
    id: `c_${id}`,
    postId: '',
    authorId: author,
    creatorName: name,
    creatorAvatar: avatar,
    commentText,
    timestamp,
    createdAt: 0,
    isVerified: false,
    likesCount,
    isLikedByMe: false,
    isVoiceReply: false,
    repostsCount: 0,
    isRepostedByMe: false,
    replies: [],
    ...more,
  };
}

/** Fills in `postId` and `parentId`. */
function thread(postId: string, comments: PostComment[]): [string, PostComment[]] {
  // Works on copies and goes one level deep: a reply to a reply would keep its empty `postId`. For
  // example, 'c_drum_end_tobi' gets the `postId` 'post_new_verse' and the `parentId` 'c_drum_end'.
  const linked = comments.map((one) => ({
    ...one,
    postId,
    replies: one.replies.map((reply) => ({ ...reply, postId, parentId: one.id })),
  }));
  // A key and value pair for `Object.fromEntries`. If two threads named the same post, the later
  // one would replace the earlier.
  return [postId, linked];
}

/**
 * Overrides that turn a comment into a video reply. With `hasPoster` false the spread adds
 * nothing, so `posterUrl` is absent rather than undefined.
 */
const clip = (stem: string, hasPoster = true): Overrides => ({
  mediaType: 'video',
  videoUrl: `/${stem}.mp4`,
  ...(hasPoster && { posterUrl: `/${stem}.jpg` }),
});

/** Sample comments by post id. */
export const FEED_COMMENTS: Record<string, PostComment[]> = Object.fromEntries([
  thread('post_new_verse', [
    comment('drum_end', 'zainab_cooks', 'That talking drum at the end! I felt it in my chest.', '1h ago', 86, {
      isPinned: true,
      replies: [
        comment('drum_end_tobi', 'tobi_plays', 'It took eleven tries. The neighbours know the song by heart.', '52m ago', 24),
        comment('drum_end_nneka', 'nneka_writes', 'Somebody put this on a bus at once.', '40m ago', 9),
      ],
    }),
    comment('front_row', 'halima_threads', 'Front row tonight. Bringing my mother, she taught me this song.', '48m ago', 41, {
      isLikedByMe: true,
      replies: [comment('front_row_kwame', 'kwame_frames', 'I will film her singing along.', '30m ago', 12)],
    }),
    comment('own_version', 'thabo_mixes', 'Made a version for the late hours.', '21m ago', 33, clip('night_drummer')),
  ]),
  thread('post_night_drum', [
    comment('grandfather', 'fatou_sings', 'Your grandfather would ask you to play it slower. Then he would smile.', '9m ago', 57, {
      replies: [comment('grandfather_tobi', 'tobi_plays', 'You have met him, then.', '6m ago', 31)],
    }),
    comment('windows', 'bayo_laughs', 'My windows are clapping.', '4m ago', 18),
  ]),
  thread('post_street_final', [
    comment('offside', 'chidi_codes', 'The dog was offside.', '50m ago', 204, {
      replies: [
        comment('offside_sipho', 'sipho_kicks', 'The dog is the referee.', '44m ago', 311),
        comment('offside_wanjiru', 'wanjiru_runs', 'Best referee of the season.', '39m ago', 96),
      ],
    }),
    comment('our_wall', 'lindiwe_moves', 'Our street, our wall, same forty judges.', '35m ago', 48, clip('street_football')),
    comment('bricks', 'yaw_builds', 'Those bricks have seen more finals than I have.', '20m ago', 27),
  ]),
  thread('post_smoky_jollof', [
    comment('bottom_pot', 'ngozi_grows', 'The bottom of the pot belongs to the cook. That is the law.', '3h ago', 143, {
      replies: [comment('bottom_pot_zainab', 'zainab_cooks', 'Finally, a lawyer.', '3h ago', 88)],
    }),
    comment('my_plate', 'kofi_paints', 'Mine, an hour ago. Please be kind.', '2h ago', 52, {
      mediaType: 'image',
      imageUrl: '/demo/jollof.jpg',
    }),
    comment('pepper', 'bayo_laughs', 'I can hear the pepper from here.', '1h ago', 74),
  ]),
  thread('post_lagoon_still', [
    comment('patience', 'wanjiru_runs', 'I ran past you! You did not even blink.', '2h ago', 65, {
      replies: [comment('patience_kwame', 'kwame_frames', 'You are in the next frame.', '2h ago', 40)],
    }),
    comment('same_hour', 'halima_threads', 'Same hour, other shore.', '1h ago', 22, clip('vedur_uzidu_zez_oz', false)),
  ]),
  thread('post_first_game', [
    comment('goat', 'sipho_kicks', 'The goat has better hands than our keeper.', '20h ago', 119, {
      replies: [comment('goat_chidi', 'chidi_codes', 'Ada says he can have an autograph.', '19h ago', 102)],
    }),
    comment('teach_me', 'nneka_writes', 'Does she take grown-up pupils?', '15h ago', 37),
  ]),
  thread('post_of_the_week', [
    comment('every_week', 'fatou_sings', 'Every week I think I have chosen. Then I scroll once more.', '2d ago', 16),
  ]),
]);
