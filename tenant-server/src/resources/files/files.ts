import { FileAnswer } from '../../http/FileAnswer.ts'
import { id } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'

/** The files that pages show by plain address. */
export const files = resource({
  'GET /resource/downloadResourceFile': {
    access: 'public',
    query: { resourceId: id },
    answer: ({ db, query }) => {
      const file = db.one<{ type: string; bytes: Buffer }>(
        'SELECT type, bytes FROM resource_file WHERE id = ? AND is_public = 1',
        query.resourceId,
      )
      if (!file) throw refusal(400, 'error.resource.not.found').at('resourceId')
      return new FileAnswer(file.type, file.bytes)
    },
  },
})
