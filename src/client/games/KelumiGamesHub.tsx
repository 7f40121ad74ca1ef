import { NotHereYet } from '#/client/kit/index.ts';

export default function KelumiGamesHub() {
  return <NotHereYet area="Kelumi Games" />;
}
