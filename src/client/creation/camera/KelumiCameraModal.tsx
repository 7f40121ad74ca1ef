import { NotHereYet } from '#/client/kit/index.ts';

export default function KelumiCameraModal() {
  return <NotHereYet area="The camera" />;
}
