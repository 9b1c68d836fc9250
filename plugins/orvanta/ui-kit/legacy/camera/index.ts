export { FilePictureView } from './FilePictureView.ts'
export { MobileCameraView } from './MobileCameraView.tsx'
export { WebcamSnapshotView } from './WebcamSnapshotView.tsx'
