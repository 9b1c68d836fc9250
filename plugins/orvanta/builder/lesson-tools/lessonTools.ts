// The tools that the presenter's trays and the student's bar are composed of.
export { ToolEvents } from '#lesson/commands/ToolEvents.ts'
export { ToolCardContainer } from '#lesson/stage/card/ToolCardContainer.tsx'
export { ToolCamera } from './camera/ToolCamera.tsx'
export { ToolUploadImage } from './camera/ToolUploadImage.tsx'
export { ToolWebcam } from './camera/ToolWebcam.tsx'
export {
  ToolCardReset,
  ToolCarousel,
  ToolComponentDelete,
  ToolExit,
  ToolLearnerMenu,
  ToolMenu,
  ToolNavNext,
  ToolNavPrevious,
  ToolPhoneCamera,
  ToolRedo,
  ToolToggleNames,
  ToolUndo,
  ToolZoom,
  ToolZoomReset,
} from './commandTools.tsx'
export { type LessonToolProps, ToolBar, ToolGroup } from './frame/ToolBar.tsx'
export { ToolBox, ToolQuickText } from './insertionTools.tsx'
export { ToolEraser, ToolFill, ToolPen, ToolSelector, ToolTextRecognitionSelector } from './modeTools.tsx'
export { ToolComponentProperties } from './ToolComponentProperties.tsx'
export { ToolShapes } from './ToolShapes.tsx'
