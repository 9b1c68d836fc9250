export { type Binder, type Bindings, bind, binders } from './binders/binders.tsx'
export { LegacyView, type Plugin, type ViewClass } from './core/LegacyView.tsx'
export { type EventHandler, type Fields, ObservableRecord, type RecordEvent } from './core/ObservableRecord.ts'
export { LegacyViewRenderer, type LegacyViewRendererProps } from './LegacyViewRenderer.tsx'
