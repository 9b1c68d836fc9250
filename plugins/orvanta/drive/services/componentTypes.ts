import { COMPONENT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'

export type ComponentType = keyof typeof COMPONENT_TYPES

/** The object types of these kinds of item, as one list. */
export function objectTypesOf(...kinds: ComponentType[]): string[] {
  return kinds.flatMap((kind) => COMPONENT_TYPES[kind].split(','))
}

export function isOfKind(objectType = '', ...kinds: ComponentType[]): boolean {
  const wanted = `,${objectType.toUpperCase()},`
  return kinds.some((kind) => `,${COMPONENT_TYPES[kind]},`.includes(wanted))
}

/** The first kind of item that holds the object type. */
export function getComponentType(objectType?: string): string {
  return (Object.keys(COMPONENT_TYPES) as ComponentType[]).find((kind) => isOfKind(objectType, kind)) ?? 'UNKNOWN'
}

/** Callers name types one by one, by a kind's text with commas, or in lists of those. */
export function flattenTypes(types?: readonly (string | readonly string[])[] | string): string[] {
  return [types ?? []]
    .flat(2)
    .flatMap((type) => type.split(','))
    .filter(Boolean)
}

/** What belongs to a class or a person, and what only holds other things, stays out of the marketplace. */
export function isPublishableType(objectType?: string): boolean {
  return !/^(ASSIGNMENT|RUBRIC|BEHAVIORAL_BADGE.*|NOTEBOOK|UNIT|CATEGORY|SHAREDCATEGORY|UNKNOWN)$/.test(
    getComponentType(objectType),
  )
}
