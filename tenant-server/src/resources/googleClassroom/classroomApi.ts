/*
 * Reads a teacher's active Google Classroom courses and their students through the connection that
 * the user has made. `findClassroom` builds the service from the school's Google sign-in, and
 * without that there is none: `describeConnection` then reports it as not offered, and the lists
 * are denied. Both lists go through `readPages`, which gathers page after page and turns refusals
 * on the way into a 409 with a key that says what is wrong.
 */
import { z } from 'zod'
import { GOOGLE_PROVIDER, GOOGLE_REFUSALS } from '../../../contract/classes.ts'
import { Refusal, refusal } from '../../http/refusal.ts'
import type { Means } from '../../http/resource.ts'
import { type ProviderMeans, signInProvidersOf } from '../authProviders/storedProviders.ts'
import { denied } from '../classes/rights.ts'
import { askerFor, type Connecting, LOST_TOKEN, type OutsideService } from '../drive/outside/cloudAccess.ts'
import { CLOUD_APIS } from '../drive/outside/cloudApis.ts'
import { findConnection } from '../drive/outside/connections.ts'
import { readAnswer } from '../drive/outside/OutsideSource.ts'

const CONNECTION = 'GOOGLE_CLASSROOM'
const COURSES = 'https://classroom.googleapis.com/v1/courses'
const SCOPES = ['courses', 'rosters'].map((what) => `https://www.googleapis.com/auth/classroom.${what}.readonly`)
/** A list that never ends is a fault. */
const MOST_PAGES = 200

/**
 * Only what is listed here is kept of an answer; further fields are dropped without an error.
 */
const course = z.object({ id: z.string(), name: z.string(), section: z.string().optional() })
const student = z.object({
  userId: z.string(),
  profile: z
    .object({ name: z.object({ givenName: z.string().optional(), familyName: z.string().optional() }).optional() })
    .optional(),
})
/**
 * One shape for both lists. An answer holds just one of them, or neither when it is empty, so each
 * defaults to an empty array and `flatMap` needs no check.
 */
const page = z.object({
  courses: z.array(course).default([]),
  students: z.array(student).default([]),
  nextPageToken: z.string().optional(),
})

export type Course = z.infer<typeof course>
export type CourseStudent = z.infer<typeof student>
export type ClassroomCall = Connecting & Pick<Means, 'settings'>

/** The school is known there by the name under which its users sign in with Google. */
function findClassroom(means: ProviderMeans): OutsideService | undefined {
  const google = signInProvidersOf(means).find(({ provider }) => provider === GOOGLE_PROVIDER)
  if (!google) return undefined
  const { authorizeUrl, authorizeQuery, tokenUrl } = CLOUD_APIS.GOOGLE_DRIVE
  // Google's addresses are the same as for Drive; only the scope is exchanged, so that this
  // connection asks for courses and rosters, to read.
  const api = { authorizeUrl, tokenUrl, authorizeQuery: { ...authorizeQuery, scope: SCOPES.join(' ') } }
  const { clientKey, clientSecret, classroomOrigin: origin } = google
  return { provider: CONNECTION, api, clientKey, clientSecret, origin }
}

export function requireClassroom(call: ProviderMeans): OutsideService {
  const service = findClassroom(call)
  if (!service) throw denied()
  return service
}

export function describeConnection(call: ClassroomCall) {
  // The connection is looked up only if the service is offered, so a stored one never shows as
  // connected without it.
  const isOffered = call.user.type === 'STAFF' && findClassroom(call) !== undefined
  return {
    googleClassroomEnabled: isOffered,
    googleClassroomConnected: isOffered && findConnection(call, CONNECTION) !== undefined,
  }
}

/** The active courses that the user teaches. */
export async function listCourses(call: ClassroomCall): Promise<Course[]> {
  const pages = await readPages(call, COURSES, { teacherId: 'me', courseStates: 'ACTIVE' })
  return pages.flatMap(({ courses }) => courses)
}

export async function listStudents(call: ClassroomCall, courseId: string): Promise<CourseStudent[]> {
  // Encoded, so that a slash or question mark in the id can't change which address is asked.
  const pages = await readPages(call, `${COURSES}/${encodeURIComponent(courseId)}/students`)
  return pages.flatMap(({ students }) => students)
}

/**
 * Gives all pages or throws; a list that was read in part is never returned.
 */
async function readPages(call: ClassroomCall, address: string, query: Record<string, string> = {}) {
  const ask = askerFor(call, requireClassroom(call))
  const pages: z.infer<typeof page>[] = []
  const from = new URLSearchParams({ ...query, pageSize: '100' })
  try {
    // At 100 entries a page, 200 pages hold up to 20,000. If there is still a next page after
    // that, the loop ends and the refusal at the bottom is thrown.
    while (pages.length < MOST_PAGES) {
      const answer = await ask(`${address}?${from}`)
      // Has to come before `readAnswer`, as the reason for the denial stands in the body.
      if (answer.status === 403) throw refusal(409, explainDenial(String(await answer.bytes())))
      const read = await readAnswer(answer, page)
      pages.push(read)
      if (!read.nextPageToken) return pages
      // `set` replaces the token of the page before; the other parameters stay the same
      // throughout.
      from.set('pageToken', read.nextPageToken)
    }
  } catch (error) {
    // What is no `Refusal` passes unchanged, and so does a 409, which already has its explanation
    // from the denial above. Of the rest, a lost token gets its own key, and any other falls
    // through to `unknown`.
    if (!(error instanceof Refusal) || error.status === 409) throw error
    if (error.keys.includes(LOST_TOKEN)) throw refusal(409, GOOGLE_REFUSALS.noToken)
  }
  throw refusal(409, GOOGLE_REFUSALS.unknown)
}

/**
 * Finds the reason by words in the raw text, so it works whatever the body's structure. An API
 * that is switched off is told apart from a user who has no Classroom.
 */
function explainDenial(answer: string): string {
  if (/ClassroomApiDisabled|SERVICE_DISABLED/.test(answer)) return GOOGLE_REFUSALS.apiOff
  return answer.includes('ClassroomDisabled') ? GOOGLE_REFUSALS.notAUser : GOOGLE_REFUSALS.unknown
}
