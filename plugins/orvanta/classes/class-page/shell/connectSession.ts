import { ClassSessionStore } from '#presenter/session/store/ClassSessionStore.ts'

/** Sees to it that the teacher's running session is one with this class. */
export async function connectSession(classId: string): Promise<void> {
  if (ClassSessionStore.sessionState.sectionId !== classId) await ClassSessionStore.connectToClass(classId)
}
