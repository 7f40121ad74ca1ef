import { NotHereYet } from '#/client/kit/index.ts';

export default function AdsManager() {
  return <NotHereYet area="Promotion" />;
}
