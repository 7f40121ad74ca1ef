import type { ComponentProps } from 'react';
import { KelumiCameraModal } from '#/client/creation/index.ts';
import { LazyOverlay } from '#/client/kit/index.ts';

/** Mount it while the camera is open. */
export const Camera = (props: ComponentProps<typeof KelumiCameraModal>) => (
  <LazyOverlay onCancel={props.onClose}>
    <KelumiCameraModal {...props} />
  </LazyOverlay>
);
