import { NotHereYet } from '#/client/kit/index.ts';

export default function StoreSection() {
  return <NotHereYet area="The store" />;
}
