import { downloadPath } from '#drive/services/fileAddresses.ts'
import { ImageUriUploadService } from '#drive/uploads/ImageUriUploadService.ts'
import { readPictureFile } from '#drive/uploads/readPictureFile.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { explain } from '#foundation/notices/showRefusal.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { EditHandler } from '../../../commands/sendEdit.ts'
import { LONGEST_MESSAGE, LONGEST_OF_STUDENT } from '../../../model/messages/findRefusal.ts'
import { NEW_PICTURE } from '../../../model/newPicture.ts'
import { picturePreviews, UPLOADING } from '../../views/ImageComponentView.tsx'

/** The rest of its message needs some room. */
const ROOM_BESIDE = 10_000

/** Shows a picture on a card at once, from the page's memory. The lesson gets its address when the school has the file. */
export async function addDroppedPicture(file: File, cardId: string, raise: EditHandler): Promise<void> {
  const id = generateHouseId()
  const component = { id, type: COMPONENT_TYPE.IMAGE, styles: NEW_PICTURE, blob: { url: UPLOADING } }
  try {
    const data = await readPictureFile(file)
    picturePreviews.set(id, data)
    await raise({ type: COMPONENT_EVENT.CREATE, data: { cardId, component: { ...component, _focusOnCreate: true } } })
    const changes = { blob: [{ property: 'url', old: UPLOADING, value: await upload(data) }] }
    await raise({ type: COMPONENT_EVENT.UPDATE, data: { cardId, component, changes }, skipHistory: true })
  } catch (error) {
    ErrorLog.error('BuilderCardRenderer -> handleDrop', error)
    showNotice({ type: 'error', text: explain(error, lang.card.stage.pictureNotAdded), timeout: 0 })
    // An empty frame would be left.
    await raise({ type: COMPONENT_EVENT.REMOVE, data: { component }, skipHistory: true })
  } finally {
    picturePreviews.delete(id)
  }
}

/** A picture that can't be uploaded is kept in the lesson itself, unless it is too large for that. */
async function upload(data: string): Promise<string> {
  try {
    const resource = await ImageUriUploadService._createResourceFromBase64(data)
    return resource ? downloadPath(resource.id) : data
  } catch (error) {
    const longest = UserContext.isStudent() ? LONGEST_OF_STUDENT : LONGEST_MESSAGE
    if (data.length > longest - ROOM_BESIDE) throw error
    ErrorLog.error('BuilderCardRenderer -> upload', error)
    return data
  }
}
