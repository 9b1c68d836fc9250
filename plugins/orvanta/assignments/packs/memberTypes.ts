import { objectTypesOf } from '#drive/services/componentTypes.ts'

export const PACK_TYPES = objectTypesOf('LEARNING_PACK', 'LEARNINGPACK')

const MATERIAL = objectTypesOf('ORVANTA', 'IMAGE', 'AUDIO', 'VIDEO', 'DOCUMENT', 'WEBPAGE', 'FLASH', 'WIDGET')

export const PACK_MEMBERS = [
  ...MATERIAL,
  ...objectTypesOf('BEHAVIORAL_BADGE', 'FLIPCHART', 'SCRIBORA', 'THREE_D_MODEL', 'SIMULATION', 'GRAPH_CALCULATOR'),
]

export const UNIT_MEMBERS = [...MATERIAL, ...PACK_TYPES]

/** The object types that a pack, unit or course holds; nothing for any other container. */
export function memberTypesOf(objectType: string): readonly string[] | undefined {
  if (PACK_TYPES.includes(objectType)) return PACK_MEMBERS
  return { UNIT: UNIT_MEMBERS, COURSE: ['UNIT'] }[objectType]
}
