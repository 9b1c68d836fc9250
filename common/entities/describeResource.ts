import { PROTOCOL } from '#foundation/constants/PROTOCOL.ts'
import { RESOURCE_CODES } from '#foundation/constants/RESOURCE_CODES.ts'

/** The record by which `resources.json` lists a file. Its path counts from the entity's resource folder. */
export function describeResource(id: string, extension: string) {
  return {
    id,
    sourceSystem: PROTOCOL.SOURCE.orvanta,
    name: '',
    version: '3.5',
    resourceType: RESOURCE_CODES.find(({ name }) => name === extension.toUpperCase())?.id,
    path: `${id.slice(0, 5)}/${id}.${extension}`,
  }
}
