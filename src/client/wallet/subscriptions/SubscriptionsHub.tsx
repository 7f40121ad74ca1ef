import { NotHereYet } from '#/client/kit/index.ts';

export default function SubscriptionsHub() {
  return <NotHereYet area="The subscriptions hub" />;
}
