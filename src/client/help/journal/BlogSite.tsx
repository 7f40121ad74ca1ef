import { NotHereYet } from '#/client/kit/index.ts';

interface BlogSiteProps {
  embedded?: boolean;
  onClose?(): void;
}

export function BlogSite(_props: BlogSiteProps) {
  return <NotHereYet area="The journal" />;
}
