import { NotHereYet } from '#/client/kit/index.ts';

export default function GrowthDashboard() {
  return <NotHereYet area="The growth programme" />;
}
