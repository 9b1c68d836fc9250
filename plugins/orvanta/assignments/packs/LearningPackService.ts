/*
 * Extends the drive item service with reading, creating and filling packs. Creation goes through
 * createIn, which takes its path and schema as arguments and so is not tied to packs. In an attach
 * request the item is the source and the container the destination.
 */
import { DriveItemService } from '#drive/services/DriveItemService.ts'
import { post } from '#foundation/rest/post.ts'
import { type AttachRequest, type AttachResult, LearningPackSchema, type Member } from './packRecords.ts'

interface MemberSchema {
  (source: unknown, keepExtra: true): Member
  optimize(source: unknown): object
}

/** Content bundles and their members. */
export const LearningPackService = {
  ...DriveItemService,
  fetchPackDetail: async (id: string): Promise<Member> =>
    LearningPackSchema(await DriveItemService.getItemDetail(id), true),
  createPack: (pack: Member, folderId?: string) => createIn('/learningpack/create', LearningPackSchema, pack, folderId),
  addResourceToPack: (packId: string, itemId: string, sortSeq: number) =>
    post<Member>('/learningpack/attach/learningobject', toAttachRequest(packId, itemId, sortSeq)),
  addResourceListToPack: (items: AttachRequest[]) =>
    post<AttachResult[]>('/learningpack/attach/learningobjectlist', { items }),
}

export function toAttachRequest(containerId: string, itemId: string, sortSeq: number): AttachRequest {
  return { sourceCategoryObjectId: itemId, destinationCategoryObjectId: containerId, sortSeq }
}

/** The stored record, in which the fields that were given stand as they were given. */
export async function createIn(path: string, schema: MemberSchema, record: Member, parentId?: string): Promise<Member> {
  const answer = await post(path, { ...schema.optimize(record), parentCategoryObjectId: parentId })
  // Undefined, null and '' count as not given, whereas 0 and false are kept. For { name: 'A',
  // description: '' } the result has the name 'A' whatever the answer holds, and the description
  // from the answer.
  const given = Object.entries(record).filter(([, value]) => value !== undefined && value !== null && value !== '')
  return { ...schema(answer, true), ...Object.fromEntries(given) }
}
