import { objectTypesOf } from '#drive/services/componentTypes.ts'

const COMPONENTS = [
  'IMAGE',
  'VIDEO',
  'AUDIO',
  'DOCUMENT',
  'EXCEL',
  'WEBPAGE',
  'WIDGET',
  'UNKNOWN',
  'LESSON',
  'ASSESSMENT',
  'NOTEBOOK',
  'FLASH',
  'FLIPCHART',
  'SIMULATION',
  'THREE_D_MODEL',
] as const

/** The object types that an assignment or a response can hold. */
export const RESOURCE_TYPES: readonly string[] = objectTypesOf(...COMPONENTS)
