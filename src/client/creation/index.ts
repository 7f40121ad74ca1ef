// The camera screen, the upload wizard and background publishing.
import { onDemand } from '#/client/kit/index.ts';

export const KelumiCameraModal = onDemand(() => import('./camera/KelumiCameraModal.tsx'));
export const UploadWizard = onDemand(() => import('./wizard/UploadWizard.tsx'));

export const loadVideoConversion = () => import('./video/convertVideo.ts');
export const loadVideoExport = () => import('./video/exportWatermarkedVideo.ts');
