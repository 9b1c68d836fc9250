import { basename } from 'node:path'
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { inTurn } from '#common/files/inTurn.ts'
import type { HttpResponse } from '#host/types.ts'
import type { Shell } from '../../shell.ts'
import { getExtractedEntities } from './extractedEntities.ts'

const IMPORT_PATHS: Record<EntityKind, string> = {
  lesson: 'import/lesson',
  activity: 'import/learningActivity',
  assessment: 'import/assessment',
}

/** As long as a school takes a file. One with films or scanned books needs long, and a connection that falls silent ends sooner. */
const PATIENCE = 60 * 60_000

/** Posts the file of a working copy to the chosen school. Pages name neither the file nor the address. */
export async function uploadEntityFile(
  { net, windows }: Pick<Shell, 'net' | 'windows'>,
  kind: EntityKind,
  containerFolder: string,
  forDelivery: boolean,
): Promise<Pick<HttpResponse, 'status' | 'body'>> {
  const path = (await getExtractedEntities(kind)).find((entry) => entry.containerFolder === containerFolder)?.filePath
  const tenant = String(windows.shared.get('tenant') ?? '').replace(/\/+$/, '')
  if (!path || !tenant) throw new Error('An upload needs a saved file and a school')
  const send = () =>
    net.request({
      method: 'POST',
      url: `${tenant}/fundara/${forDelivery ? 'assessment/deliver/upload' : IMPORT_PATHS[kind]}`,
      form: { file: { path, fileName: basename(path) } },
      timeoutMs: PATIENCE,
      asksUser: true,
    })
  // A quit waits for all turns.
  const { status, body } = await inTurn(`${path}.upload`, send)
  return { status, body }
}
