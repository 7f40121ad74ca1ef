import { NotHereYet } from '#/client/kit/index.ts';

export default function ReelsPage() {
  return <NotHereYet area="Reels" />;
}
