export { bySlot } from './bySlot.ts'
export { DivContainer, type DivContainerProps } from './DivContainer.tsx'
export { ElementSection, type ElementSectionProps } from './ElementSection.tsx'
export { ExpandablePanel, type ExpandablePanelProps } from './ExpandablePanel.tsx'
export {
  ModuleContainer,
  ModuleContainer as ColumnRoleLayout,
  ModuleContainer as TwoPaneModuleLayout,
  type ModuleContainerProps,
} from './ModuleContainer.tsx'
export { OffCanvasPage, type OffCanvasPageProps } from './OffCanvasPage.tsx'
export {
  OpenClassPanel,
  OpenClassPanelHeader,
  type OpenClassPanelHeaderProps,
  OpenClassPanelLayout,
  type OpenClassPanelLayoutProps,
  type OpenClassPanelProps,
} from './OpenClassPanelLayout.tsx'
export { PageOverlay, type PageOverlayProps } from './PageOverlay.tsx'
export { ProfileBanner, type ProfileBannerProps } from './ProfileBanner.tsx'
export { Resizer, type ResizerProps } from './Resizer.tsx'
export { StageLayout, type StageLayoutProps } from './StageLayout.tsx'
export { ThreeColumnLayout, type ThreeColumnLayoutProps } from './ThreeColumnLayout.tsx'
export {
  type BuilderEntity,
  ThreeColumnModulePage,
  type ThreeColumnModulePageProps,
  type ThreeColumnModulePageState,
} from './ThreeColumnModulePage.tsx'
export { TwoColumnLayout, type TwoColumnLayoutProps } from './TwoColumnLayout.tsx'
