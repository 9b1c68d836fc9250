import { isOfKind } from '#drive/services/componentTypes.ts'
import { ResourceConstants } from '#drive/services/ResourceConstants.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { endingOf } from '../conversions/formats.ts'
import { addFileEntry } from '../drive/core/addFileEntry.ts'
import { requireFolder } from '../drive/core/destination.ts'
import { toRow } from '../drive/listEntries.ts'
import type { ReceivedFile } from '../files/FileStore.ts'
import { addWidget } from '../widgets/addWidget.ts'

/** Files that go into a folder as they are. */
export const driveUploads = resource({
  'POST /resource/upload': {
    access: 'signed-in',
    upload: {},
    body: { categoryObjectId: line.optional() },
    answer: async (call) => {
      const { db, files, file, user } = call
      const folderId = requireFolder(call, call.body.categoryObjectId).id
      if (endingOf(file.name) === 'zip' && user.permissions.includes('WIDGET_UPLOAD'))
        return toRow(call, await addWidget(call, file, folderId))
      if (!isWhatItSays(file)) throw refusal(400, MESSAGE_KEYS.fileOfWrongType).at('file')
      // A document's pages are counted when somebody asks for them, which may take minutes.
      return toRow(
        call,
        db.together(() => addFileEntry(call, files.keep(file), { folderId })),
      )
    },
  },
})

/** A picture, a sound or a film is of no use unless it is one. A damaged document is still its owner's to keep. */
function isWhatItSays({ name, type }: ReceivedFile): boolean {
  const objectType = ResourceConstants.fileToObjectType(name)
  if (isOfKind(objectType, 'IMAGE')) return type.startsWith('image/')
  // Sounds and films share their containers.
  if (isOfKind(objectType, 'AUDIO', 'VIDEO')) return /^(audio\/|video\/|application\/ogg)/.test(type)
  return objectType !== 'UNKNOWN'
}
