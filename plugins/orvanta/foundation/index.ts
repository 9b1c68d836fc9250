export { BaseComponent, type BaseProps, type BaseState, type PageResolution } from './components/BaseComponent.tsx'
export { default as MediaQuery, MEDIA_QUERIES, type MediaQueryProps } from './components/MediaQuery.tsx'
export { useMediaQuery } from './components/useMediaQuery.ts'
export { FEATURES, ROSTER_TYPES } from './constants/FEATURES.ts'
export { PROTOCOL, PROTOCOL_CONSTANTS } from './constants/PROTOCOL.ts'
export * from './constants/QUESTION_CODES.ts'
export { DEFAULT_COUNTRY_ID, REFERENCE_TYPES, TAXONOMIES } from './constants/REFERENCE_TYPES.ts'
export { SUBJECTS } from './constants/SUBJECTS.ts'
export { AppEventBus, BoardEventBus } from './events/buses.ts'
export { CallReservation, type Reservation } from './events/CallReservation.ts'
export { debounce } from './events/debounce.ts'
export { Observable } from './events/Observable.ts'
export { type Bridge, DesktopBridge } from './hosts/DesktopBridge.ts'
export type { ShellDesktop } from './hosts/ShellDesktop.ts'
export { lang } from './locale/lang.ts'
export {
  build,
  type Carries,
  type Config,
  type Field,
  type RecordOf,
  Schema,
} from './records/Schema.ts'
export * from './records/SharedSchemas.ts'
export { type TenantConfig, TenantConfigSchema } from './records/TenantConfigSchema.ts'
export { type User, UserSchema } from './records/UserSchema.ts'
export { Environment } from './rest/Environment.ts'
export { FetchClient, type FetchOptions } from './rest/FetchClient.ts'
export type { RestEnvelope } from './rest/RestEnvelope.ts'
