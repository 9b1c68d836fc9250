import { ResourceConstants } from '#drive/services/ResourceConstants.ts'
import { chooseFiles } from '#drive/uploads/chooseFiles.ts'
import { upload } from '#drive/uploads/upload.ts'
import { RESOURCE_TYPES } from '../services/resourceTypes.ts'

interface ComingFile {
  folderId: string
  name: string
  /** Settles when nothing more comes of it. */
  hasArrived: Promise<boolean>
}

/** They go on when their student leaves the page, and perhaps comes back. */
const coming = new Set<ComingFile>()

/** Has the student choose files, and puts them straight into the response: from the drive they might be left behind. */
export async function addFiles(folderId: string): Promise<void> {
  const objectTypes = [...RESOURCE_TYPES]
  for (const file of await chooseFiles(ResourceConstants.toFileExtentions(objectTypes))) {
    let isIn = false
    const onArrived = () => {
      isIn = true
    }
    // The pages of an exercise book are read in this order.
    const sent = upload({ type: 'UPLOAD', folderId, objectTypes, inOrder: true, files: [file], onArrived })
    const one: ComingFile = { folderId, name: file.name, hasArrived: sent.then(() => coming.delete(one) && isIn) }
    coming.add(one)
  }
}

export const filesComingInto = (folderId: string): ComingFile[] =>
  [...coming].filter((one) => one.folderId === folderId)
