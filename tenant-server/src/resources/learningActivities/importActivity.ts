import { readFields } from '../../http/readFields.ts'
import { Refusal } from '../../http/refusal.ts'
import type { Means } from '../../http/resource.ts'
import { damaged, readEntityArchive } from '../archives/readEntityArchive.ts'
import type { Destination } from '../drive/core/destination.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { mayUseFile } from '../drive/core/files.ts'
import { changePictures, listPictures } from './pictures.ts'
import { createActivity } from './saveActivity.ts'
import { ACTIVITY_FIELDS, type SentActivity } from './shapes.ts'

const ADDRESS = 'resourceId='

/** Reads an activity's file for the time of `use`. `store` makes it a new one of the caller's, whole or not at all. */
export function readActivityArchive<Result>(
  call: Actor & Pick<Means, 'files'>,
  path: string,
  use: (store: (destination: Destination) => Entry) => Result | Promise<Result>,
): Promise<Result> {
  return readEntityArchive(
    call,
    path,
    'activity',
    ({ document, keepFiles }) => {
      const activity = openActivity(document)
      return use((destination) =>
        call.db.together(() => {
          keepFiles(call.user.id)
          return storeArchivedActivity(call, activity, destination)
        }),
      )
    },
    addressPictures,
  )
}

/** Checks an archived activity, and names its pictures in the way by which an archive's reader finds and renames them. */
export function addressPictures(document: unknown): SentActivity {
  try {
    // A cover is a file of the school that the activity came from.
    const sent = readFields(ACTIVITY_FIELDS, { ...Object(document), thumbnailResource: undefined })
    return changePictures(sent, (id) => ADDRESS + id)
  } catch (error) {
    throw error instanceof Refusal ? damaged() : error
  }
}

/** Takes what `addressPictures` has made. */
export function openActivity(document: unknown): SentActivity {
  return changePictures(document as SentActivity, (address) => address.slice(ADDRESS.length))
}

/** Once the archive's files are kept. */
export function storeArchivedActivity(
  actor: Actor,
  activity: SentActivity,
  destination: Destination,
  id?: string,
): Entry {
  if ([...listPictures(activity)].some((id) => !mayUseFile(actor, id))) throw damaged()
  return createActivity(actor, activity, { ...destination, bringsName: true }, id)
}
