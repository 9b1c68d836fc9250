/*
 * Sets up a school with a sample lesson and lets a test act as an open editor. Lessons are saved
 * and read by requests, while openEditor listens on the bus and pairs each message with its echo.
 */
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import { sampleLesson } from '#lesson/model/testing/sampleLesson.ts'
import { openBus, readCollaborationToken } from '../../bus/testBus.ts'
import { type Ask, startTestServer, type TestServer } from '../../testServer.ts'

/** The school with the teacher's sample lesson, whose id is "lesson". */
export async function startWithLesson() {
  const server = await startTestServer()
  const [teacher, colleague] = [await server.signIn('teacher'), await server.signIn('teacher2')]
  await teacher('POST /lesson/saveLesson', sampleLesson())
  return { server, teacher, colleague }
}

export async function loadLesson(ask: Ask, id = 'lesson'): Promise<Lesson> {
  return openLesson((await ask('POST /lesson/findById', { id })).data as Lesson)
}

/** A page that listens at a lesson, and sends its messages by hand. */
export async function openEditor(server: TestServer, ask: Ask, lessonId = 'lesson') {
  const collaborationToken = await readCollaborationToken(ask)
  const { bus, heard, listen } = await openBus(server, { collaborationToken })
  listen(`lesson.${lessonId}`)
  // Listening has to be confirmed before the first message, or its echo could be missed.
  await bus.confirm()
  /** Answers with what came back for the message. */
  const send = async (type: string, data: object, envelope: object = {}) => {
    // The fresh `_uid` tells this echo from other messages. `envelope` comes last and may replace
    // it; the search below uses whichever was sent.
    const body = { type, uncompressed: true, data: { lessonId, ...data }, _uid: generateHouseId(), ...envelope }
    bus.send('lesson.server', body)
    await bus.confirm()
    return heard.findLast((one) => one.body._uid === body._uid)?.body
  }
  const bodies = async () => {
    await bus.confirm()
    // Empties the shared list in place, so each call gives only what came since the last.
    return heard.splice(0).map(({ body }) => body)
  }
  return { bus, send, bodies, sessionId: collaborationToken.slice(0, collaborationToken.lastIndexOf(':')) }
}
