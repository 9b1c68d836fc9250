/*
 * Holds the joinable sessions of one class as observable state. `refresh` reads the server's
 * answer, `setSessionData` turns its different shapes into one list, and `join` navigates to a
 * session by its code.
 */
import { makeAutoObservable } from 'mobx'
import { Validators } from '#foundation/constants/Validators.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { LiveSessionState } from '#tenant-server/contract/classes.ts'
import { ClassService } from '../services/ClassService.ts'

export interface ActiveSession {
  /** The teacher's name, in a class that has several. */
  text?: string
  classCode?: string
}

/** The sessions of a class that a student can join now. */
export class LiveSessions {
  activeSessions: ActiveSession[] = []
  readonly classId: string

  constructor(classId: string) {
    this.classId = classId
    // With `autoBind` the methods keep their `this` when handed over bare, as in
    // `action={live.refresh}`.
    makeAutoObservable(this, {}, { autoBind: true })
  }

  get sessionIsActive(): boolean {
    return this.activeSessions.length > 0
  }

  async refresh(): Promise<void> {
    try {
      const { data } = await ClassService.getSessionActiveByClassId(this.classId)
      // The teacher may have replaced the code since the tree was read.
      const section = data === true ? (await ClassService.getClassDetails(this.classId)).data : undefined
      // Code after an `await` no longer runs inside a MobX action, so the state is changed through
      // a method that is one.
      this.setSessionData(data, section?.classCode)
    } catch (error) {
      showRefusal(error, lang.class.header.checkError)
    }
  }

  /**
   * `true` gives one entry with the given code, while `false` or undefined gives an empty list. An
   * array, one entry per teacher, is cut down to the active ones: of two with one active, one
   * remains, labelled with its teacher's name.
   */
  setSessionData(state: LiveSessionState | undefined, classCode?: string): void {
    if (!Array.isArray(state)) this.activeSessions = state ? [{ classCode }] : []
    else
      this.activeSessions = state
        .filter(({ active }) => active)
        .map((one) => ({ ...one, text: one.teacherDisplayName }))
  }

  /**
   * The default lets callers pass the first entry of an empty list. A missing or malformed code
   * leads nowhere.
   */
  join({ classCode }: ActiveSession = {}): void {
    if (Validators.isValidClassCode(classCode)) AppRouter.navigate(`/learner-class/${classCode}`)
  }
}
