import { NotHereYet } from '#/client/kit/index.ts';

export default function MessagesSection() {
  return <NotHereYet area="Messaging" />;
}
