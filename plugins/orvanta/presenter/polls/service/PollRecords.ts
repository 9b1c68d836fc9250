import { makeAutoObservable, observableShallow, runInAction } from 'mobx'
import { useEffect, useLayoutEffect, useState } from 'react'
import { onReconnect } from '#foundation/collab/onReconnect.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import type { QuestionResponse, QuestionSession } from '../../session/sessionRecords.ts'
import { lateAnswers } from './lateAnswers.ts'
import { PollLookups } from './PollLookups.ts'
import { type PollRecord, withActivity } from './PollRecord.ts'

/** A poll that was deleted, or that the school doesn't open to this user. */
interface GonePoll {
  id: string
  isGone: true
}

/**
 * When an ended poll is read again. Nothing tells of the answers that come after the class has ended, or was left, and
 * the school takes them for a minute.
 */
const LAST_READINGS = [2000, 5000, 15_000, 65_000]
const LAST_READING = Math.max(...LAST_READINGS)
/** Milliseconds until polls that couldn't be fetched are asked for again, after each failure twice as long. */
const PATIENCE = { first: 5000, last: 60_000 }

/** What has come. A poll that is missing in the answer may be had later. */
type LoadPolls = (pollIds: string[]) => Promise<(PollRecord | GonePoll)[]>

/** The polls that one view shows, each with all of its answers. The running one follows the session. */
export class PollRecords {
  readonly pollDataById = new Map<string, PollRecord>()
  /** The polls that couldn't be fetched just now. */
  readonly failedIds = new Set<string>()
  /** Those that were deleted, or whose answers the school doesn't open to this user. */
  readonly goneIds = new Set<string>()
  private readonly askedIds = new Set<string>()
  private runningId: string | undefined
  private readonly lastReadings = new Set<number>()
  private readonly readAgainIds = new Set<string>()
  private readonly loadPolls: LoadPolls

  constructor(loadPolls: LoadPolls = loadFromSchool) {
    this.loadPolls = loadPolls
    makeAutoObservable<this, 'askedIds' | 'runningId' | 'lastReadings' | 'readAgainIds' | 'loadPolls'>(this, {
      pollDataById: observableShallow,
      askedIds: false,
      runningId: false,
      lastReadings: false,
      readAgainIds: false,
      loadPolls: false,
    })
  }

  /** Fetches those that it hasn't asked for yet, or has failed to get. */
  async require(pollIds: readonly string[]): Promise<void> {
    for (const id of pollIds) this.failedIds.delete(id)
    await this.fetchMissing(pollIds)
  }

  /** For a page without a session, which hears of no answer. A failure keeps what is held. */
  refresh(pollId: string): Promise<void> {
    return this.fetch([pollId])
  }

  follow(activity: QuestionSession | null | undefined): void {
    const id = activity?.activityType ? activity.id : undefined
    const ended = this.runningId === id ? undefined : this.pollDataById.get(this.runningId ?? '')
    this.runningId = id
    if (id) this.pollDataById.set(id, withActivity(this.pollDataById.get(id), { ...activity, id }))
    if (!ended) return
    // This page may have been away for its last answers.
    const isAwaited = this.askedIds.has(ended.id)
    this.pollDataById.set(ended.id, { ...ended, status: 'STOPPED', isAwaited })
    if (!isAwaited) return
    void this.fetch([ended.id])
    this.readAgain(ended.id)
  }

  /**
   * Takes answers that come only after their poll has stopped, and fetches what has failed once the school answers again,
   * until what this gives is called.
   */
  keepUp(): () => void {
    const hear = (response: QuestionResponse) => {
      const poll = this.pollDataById.get(response.activityId ?? '')
      if (poll) this.take({ ...poll, responses: [response] })
    }
    lateAnswers.subscribe(hear)
    let retry = 0
    const waitFor = (pause: number) => {
      retry = window.setTimeout(() => {
        const failed = [...this.failedIds]
        void this.fetchMissing(failed)
        waitFor(failed.length > 0 ? Math.min(2 * pause, PATIENCE.last) : PATIENCE.first)
      }, pause)
    }
    waitFor(PATIENCE.first)
    return () => {
      window.clearTimeout(retry)
      lateAnswers.unsubscribe(hear)
      for (const timer of this.lastReadings) window.clearTimeout(timer)
    }
  }

  private readAgain(pollId: string): void {
    this.readAgainIds.add(pollId)
    const read = () => void this.fetch([pollId]).then(() => this.endWait(pollId))
    for (const wait of LAST_READINGS) this.lastReadings.add(window.setTimeout(read, wait))
  }

  /** A reading that has failed says nothing. */
  private endWait(pollId: string): void {
    const poll = this.pollDataById.get(pollId)
    if (poll?.isAwaited && this.askedIds.has(pollId)) this.pollDataById.set(pollId, { ...poll, isAwaited: false })
  }

  private async fetchMissing(pollIds: readonly string[]): Promise<void> {
    const missing = pollIds.filter((id) => !this.askedIds.has(id))
    if (missing.length > 0) await this.fetch(missing)
  }

  private async fetch(pollIds: string[]): Promise<void> {
    for (const id of pollIds) this.askedIds.add(id)
    const polls = await this.loadPolls(pollIds).catch((error) => void ErrorLog.warn('PollRecords -> fetch', error))
    runInAction(() => {
      for (const poll of polls ?? []) {
        this.failedIds.delete(poll.id)
        if ('isGone' in poll || poll.isQuestionOnly) this.goneIds.add(poll.id)
        if (!('isGone' in poll)) {
          this.take(poll)
          // The page was opened, or loaded again, just after the poll's end.
          const hasJustEnded = poll.status === 'STOPPED' && schoolNow() - (poll.stopTime ?? 0) < LAST_READING
          if (hasJustEnded && !this.readAgainIds.has(poll.id)) this.readAgain(poll.id)
        }
      }
      for (const id of pollIds.filter((one) => !polls?.some((poll) => poll.id === one))) {
        this.askedIds.delete(id)
        if (!this.pollDataById.has(id)) this.failedIds.add(id)
      }
    })
  }

  /** What the session has told meanwhile is newer. */
  private take(poll: PollRecord): void {
    const { responses, status: heldStatus, unrespondedUsers, isAwaited } = this.pollDataById.get(poll.id) ?? {}
    const isTold = poll.id === this.runningId || heldStatus === 'STOPPED'
    const status = (isTold && heldStatus) || poll.status
    const known = withActivity(poll, { id: poll.id, responses, status, unrespondedUsers })
    this.pollDataById.set(poll.id, { ...known, isAwaited })
  }
}

/** For a view that shows these polls. */
export function usePollRecords(
  pollIds: readonly string[],
  activity: QuestionSession | null | undefined,
  isLocalApp = false,
): PollRecords {
  const [records] = useState(
    () => new PollRecords(isLocalApp && DesktopBridge.isDesktopApp() ? loadFromShell : undefined),
  )
  const wanted = JSON.stringify(pollIds)
  useLayoutEffect(() => records.follow(activity), [records, activity])
  useEffect(() => records.keepUp(), [records])
  useEffect(() => {
    const read = () => void records.require(JSON.parse(wanted))
    read()
    return onReconnect(read)
  }, [records, wanted])
  return records
}

const school = new PollLookups()

async function loadFromSchool(pollIds: string[]): Promise<(PollRecord | GonePoll)[]> {
  const answers = pollIds.map((id) =>
    school.findPollByIdAll(id).catch((reason) => {
      if (reason === MESSAGE_KEYS.accessDenied) return { id, isGone: true } as const
      ErrorLog.warn('PollRecords -> loadFromSchool', reason)
      return undefined
    }),
  )
  return (await Promise.all(answers)).filter((answer) => answer !== undefined)
}

/** A page of the shell's own files can't reach the school. */
async function loadFromShell(pollIds: string[]): Promise<PollRecord[]> {
  if (!DesktopBridge.loginService?.isAuthenticated()) throw new Error('Nobody is signed in')
  return (await DesktopBridge.lessonService?.requestPollData(pollIds)) as PollRecord[]
}
