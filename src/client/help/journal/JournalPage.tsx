import { ToastHost } from '#/client/kit/index.ts';
import { BlogSite } from './BlogSite.tsx';

/** The journal as a page of its own, at "/blog" and below. */
export default function JournalPage() {
  return (
    <>
      <BlogSite />
      <ToastHost />
    </>
  );
}
