import { z } from 'zod'
import { thumbnailPath } from '#drive/services/fileAddresses.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { spendOnFiles } from '../../http/DailyAllowance.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'

/** In base64, and more than a photo of any camera. */
const LARGEST_PICTURE = 24 * 1024 * 1024

/** Pictures that are pasted, dropped or taken on a card. They lie in no folder, and live as long as something shows them. */
export const pastedPictures = resource({
  'POST /resource/upload/imageURI': {
    access: 'signed-in',
    limit: LARGEST_PICTURE,
    body: { imageURI: z.string().min(1) },
    answer: async (call) => {
      const { files, user, body } = call
      const received = await files.receive(Buffer.from(body.imageURI, 'base64'), 'picture')
      try {
        if (!received.type.startsWith('image/')) throw refusal(400, MESSAGE_KEYS.fileOfWrongType).at('imageURI')
        spendOnFiles(call, received.size)
        const { id, type } = files.keep(received, { ownerId: user.id })
        const thumbnailURL = thumbnailPath(id)
        return { id, thumbnailURL, contentType: type, resourceType: 'image' }
      } finally {
        await files.discard(received)
      }
    },
  },
})
