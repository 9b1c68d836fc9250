import { COMPONENT_CODES } from '#foundation/constants/COMPONENT_CODES.ts'
import { REFERENCE_TYPES } from '#foundation/constants/REFERENCE_TYPES.ts'
import { RESOURCE_CODES } from '#foundation/constants/RESOURCE_CODES.ts'

/** Answers the web application's questions for reference codes where there is no back-end. */
export const refCodeService = {
  query: (referenceTypeId: string): Promise<Array<(typeof COMPONENT_CODES)[number]>> =>
    referenceTypeId === REFERENCE_TYPES.COMPONENT_TYPES ? refCodeService.fetchComponentTypes() : Promise.reject(),

  fetchComponentTypes: async () => [...COMPONENT_CODES],

  getComponentTypeId: (shortName: string): string | null =>
    COMPONENT_CODES.find((type) => type.shortName === shortName)?.id ?? null,

  /** The type of files with this extension. */
  findResourceIdByName: (name?: string): string | undefined =>
    RESOURCE_CODES.findLast((type) => type.name === name?.toUpperCase())?.id,
}
