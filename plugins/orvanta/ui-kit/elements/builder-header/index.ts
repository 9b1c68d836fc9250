export { BuilderExitModal } from '../../modals/BuilderExitModal.tsx'
export { type CollabUser, CollabUsers, type CollabUsersProps } from './CollabUsers.tsx'
export { EditableTitle, type EditableTitleProps } from './EditableTitle.tsx'
export {
  BuilderHeaderActionsContainer,
  type BuilderHeaderActionsContainerProps,
  BuilderHeaderContainer,
  type BuilderHeaderContainerProps,
  ElementBuilderHeader as default,
  ElementBuilderHeader,
  type ElementBuilderHeaderProps,
} from './ElementBuilderHeader.tsx'
export { FileTitle, type FileTitleProps } from './FileTitle.tsx'
export { MenuModal, MenuModalAction, type MenuModalActionProps, type MenuModalProps } from './MenuModal.tsx'
export { SaveButton, type SaveButtonProps } from './SaveButton.tsx'
