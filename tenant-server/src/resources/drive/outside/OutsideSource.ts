import type { z } from 'zod'
import { LARGEST_UPLOAD, REST_ROOT } from '../../../../contract/paths.ts'
import type { Answer } from '../../../http/envelope.ts'
import { refusal } from '../../../http/refusal.ts'
import type { Call } from '../../../http/resource.ts'
import { OUTSIDE_REFUSALS, type OutsideAnswer } from '../../../outside/fetchOutside.ts'
import type { Actor } from '../core/Entry.ts'
import type { ListRequest } from '../listEntries.ts'

export type UserCall = Call & Actor

/** An item of another server as our pages read it. Its `url` leads through this server, unless it is a link. */
export interface OutsideItem {
  id: string
  name: string
  objectType: string
  external: true
  url?: string
  description?: string
  tags?: string
  /** What `download` takes, if it is a file. */
  fileId?: string
  /** What `export` takes, if it is one of our own kinds. */
  exportPath?: string
}

/** A cloud drive or another school's server, as one user reaches it. */
export interface OutsideSource {
  list(asked: ListRequest): Promise<Answer>
  details(id: string): Promise<OutsideItem>
  /** The details with what takes more requests, and only somebody who looks needs. */
  preview?(id: string): Promise<OutsideItem>
  download(fileId: string, isThumbnail?: boolean): Promise<OutsideAnswer>
  export?(path: string): Promise<OutsideAnswer>
  /** What a preview loads of another school, by its path there. */
  show?(path: string): Promise<OutsideAnswer>
}

export const LIMITS = {
  answer: { timeout: 20_000, limit: 20 * 1024 * 1024 },
  file: { timeout: 10 * 60_000, limit: LARGEST_UPLOAD },
}

/** A browser has six connections to its school, which pictures of another one that hangs would all take. */
export const SHOWN_FILE = { ...LIMITS.file, patience: 10_000 }

/** Where pages load a file of an outside source. */
export function fileAddress(
  { origin }: Call,
  query: { sourceType: string; repoId?: string; id: string; name: string },
): string {
  return `${origin}${REST_ROOT}/drive/outsideFile?${new URLSearchParams({ repoId: '', ...query })}`
}

/** What another server has answered, if it is what was expected of it. */
export async function readAnswer<Shape extends z.ZodType>(
  answer: OutsideAnswer,
  shape: Shape,
): Promise<z.output<Shape>> {
  const text = (await answer.bytes()).toString()
  try {
    if (answer.status !== 200) throw new Error(`status ${answer.status}`)
    return shape.parse(JSON.parse(text))
  } catch (cause) {
    throw Object.assign(refusal(400, OUTSIDE_REFUSALS.unreachable), { cause })
  }
}
