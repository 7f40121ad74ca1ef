import { StatusStoriesBar } from '#/client/stories/index.ts';

/** No stories are loaded yet, so the row only shows its "Create" button. */
export function StoriesRow() {
  return <StatusStoriesBar />;
}
