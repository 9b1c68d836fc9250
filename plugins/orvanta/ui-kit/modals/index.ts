export { type Answer, ask, type OpenQuestion, type Question } from './ask.tsx'
export { BuilderExitModal, type BuilderExitModalProps } from './BuilderExitModal.tsx'
export { ConfirmationModal, type ConfirmationModalProps } from './ConfirmationModal.tsx'
export { Modal, type ModalProps } from './Modal.tsx'
export { DefaultModalFooter, DefaultModalHeader, ModalLayout, type ModalLayoutProps } from './ModalLayout.tsx'
export {
  ModalWindow,
  ModalWindowBody,
  ModalWindowFooter,
  ModalWindowHeader,
  type ModalWindowProps,
} from './ModalWindow.tsx'
export { OVAriaModal as default, OVAriaModal, type OVAriaModalProps } from './OVAriaModal.tsx'
export { TabbedModal, type TabbedModalProps } from './TabbedModal.tsx'
