import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { lang } from '#foundation/locale/lang.ts'
import { TenantStore } from '#foundation/users/TenantStore.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import type { EditData } from '#lesson/editing/EditEvent.ts'
import { LessonEditingController, type LessonEditingParams } from '#lesson/editing/LessonEditingController.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { createLesson, getBuilderLesson } from '#lesson/model/LessonFactory.ts'
import { root } from '#strings/root.ts'
import { randomEdit } from './randomEdit.ts'

/** The least that a page around the editing controller has, and a network that a story can slow down and cut. */
const editing = {
  manager: undefined as unknown as LessonEditingController,
  pendingSaves: 0,
  tool: null as string | null,
  /** Milliseconds that each frame takes on its way out. */
  delay: 0,
  cut: () => ConnectionManager.drop(),
  createLesson,
  randomEdit,
  connect,

  async signIn(): Promise<void> {
    Object.assign(lang, root)
    await TenantStore.initialize()
    await UserContext.init((await UserStore.initialize()) ?? undefined)
  },

  async open(lessonId: string): Promise<void> {
    const manager = await connect(lessonId, {
      onPendingSavesDidChange: (by) => Object.assign(editing, { pendingSaves: editing.pendingSaves + by }),
      onActiveToolChanged: (tool) => Object.assign(editing, { tool }),
    })
    editing.manager = manager
    await manager.setDefaultCardSelection()
  },

  /** Answers with the id of what the event has made, or with the text of its refusal. */
  async raise(type: string, data: EditData = {}, more: object = {}): Promise<string | undefined> {
    const { handleCardEvent, handleComponentEvent, handleLessonEvent } = editing.manager
    const handle = { card: handleCardEvent, component: handleComponentEvent }[type.split(':')[0]!] ?? handleLessonEvent
    const outcome = await handle({ type, data, ...more }).then((made) => Object(made).id, String)
    // The next event is a step of its own.
    await new Promise((resolve) => setTimeout(resolve))
    return outcome
  },

  shown: () => essenceOf(editing.manager.lesson),
  stored: async () => essenceOf((await getBuilderLesson(editing.manager.lesson.id))!),
}

export type Editing = typeof editing

async function connect(lessonId: string, params: LessonEditingParams): Promise<LessonEditingController> {
  const manager = new LessonEditingController({ lesson: await getBuilderLesson(lessonId), ...params })
  await manager.started
  return manager
}

/** Without what one page or one user knows alone, and without fields that hold nothing. */
function essenceOf({ name, description, openCollaboration, styles, theme, coverCard, cards }: Lesson): Lesson {
  const isOwn = (key: string) => key === 'lastModified' || key === 'tempCreatedOn' || /^_[^_]/.test(key)
  const essence = { name, description, openCollaboration, styles, theme, coverCard, cards }
  return JSON.parse(JSON.stringify(essence, (key, value) => (isOwn(key) || value === null ? undefined : value)))
}

const { send } = WebSocket.prototype
WebSocket.prototype.send = function (frame) {
  if (editing.delay) setTimeout(() => this.readyState === WebSocket.OPEN && send.call(this, frame), editing.delay)
  else send.call(this, frame)
}

Object.assign(window, { editing })
