export { type Binder, type Bindings, bind, binders } from './binders/binders.tsx'
export { LegacyView, type Plugin, type ViewClass } from './core/LegacyView.tsx'
export { type EventHandler, type Fields, ObservableRecord, type RecordEvent } from './core/ObservableRecord.ts'
export { LegacyViewRenderer, type LegacyViewRendererProps } from './LegacyViewRenderer.tsx'
export {
  type CloseableConfirmationOptions,
  CloseableConfirmationWidget,
} from './windows/CloseableConfirmationWidget.tsx'
export { type ConfirmOptions, ConfirmWindow, type OpenConfirmWindow } from './windows/ConfirmWindow.tsx'
export { MessageWindow, type MessageWindowOptions } from './windows/MessageWindow.tsx'
export { PromptablePanel } from './windows/PromptablePanel.tsx'
export { PromptableWrapper, type PromptableWrapperProps } from './windows/PromptableWrapper.tsx'
export { type WindowOptions, WindowView } from './windows/WindowView.tsx'
