import { autorun, makeAutoObservable, observableRef } from 'mobx'
import { AssessmentEngineService as engine } from '#assessment/services/AssessmentEngineService.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { onceAtATime } from '#foundation/events/onceAtATime.ts'
import { lang } from '#foundation/locale/lang.ts'
import { readNumber } from '#foundation/locale/readNumber.ts'
import { clearNotices, showError, showNotice } from '#foundation/notices/showNotice.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { readCookie, writeCookie } from '#foundation/utils/cookies.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { round, sum } from '#foundation/utils/numbers.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import {
  type AssessmentResultSnapshot,
  ENGINE_REFUSALS,
  type HandScore,
  type QuestionResult,
  type StudentResult,
} from '#tenant-server/contract/assessmentEngine.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { isSure } from '#ui-kit/modals/isSure.ts'
import { describeEngineFailure } from '../player/ERRORS.ts'
import { createGrouping } from './createGrouping.ts'
import { formatPoints, statusOf } from './QuestionResultModel.ts'

const ZOOM_COOKIE = 'resultsViewer.zoomed'
/** Milliseconds between two loads for newcomers. */
const PAUSE = 3000

export type SortField = 'name' | 'struggleFactor'

/** A student, a question, or one student's response to one question. */
export interface Cell {
  studentId?: string
  questionId?: string
}

/** What a teacher was scoring, and for each typed score its field, its text and the `lastUpdatedOn` of the answer. */
interface Scoring {
  place: Pick<ResultsStore, 'selected' | 'showNames'>
  typed: [string, string, number | undefined][]
}

const drafts = new TabDrafts<Scoring>('points')

type Change = (student: StudentResult) => Partial<StudentResult>

type Switch = 'showNames' | 'zoomed' | 'scoringOnly' | 'retryQuota' | 'showLegend'

/** The results of one delivery, and how the teacher looks at them. A reload changes only the first. */
export class ResultsStore {
  entity: AssessmentResultSnapshot | undefined = undefined
  loadedAt = 0
  failure = ''
  selected: Cell | undefined = undefined
  sortField: SortField = 'struggleFactor'
  sortDirection: 'asc' | 'desc' = 'asc'
  showNames = false
  zoomed = readCookie(ZOOM_COOKIE)?.toLowerCase() === 'true'
  scoringOnly = false
  retryQuota = false
  showLegend = false
  /** Seconds between reloads in live mode. */
  refreshInterval = 15
  isSaving = false
  /** The grouping that was made from the results, while its editor is open. */
  grouping: Awaited<ReturnType<typeof createGrouping>> | undefined = undefined
  isGrouping = false
  /** What was typed into score fields, by student token and question. */
  readonly pending = new Map<string, string>()
  /** The `lastUpdatedOn` of the answers that these scores were typed for. */
  private readonly seen = new Map<string, number | undefined>()
  readonly assessmentToken: string
  readonly isLive: boolean
  /** Student ids as they were last sorted; rows that moved by themselves couldn't be followed. */
  private order: string[] = []
  /** Everybody keeps the number that they came with. */
  private arrivals: string[] = []
  private readonly reads = new NewestRead()
  /** By student, what has been heard since the newest read began. The school may have read that student before. */
  private heard: [string, Change][] = []
  /**
   * Loads for newcomers, who may come by the hundred, and by the clock, which may be faster than a slow line: page and school
   * also have other work, and a load that overtakes another takes its place.
   */
  readonly follow = onceAtATime(async () => {
    await this.load()
    await new Promise((resolve) => setTimeout(resolve, PAUSE))
  })

  /** What is typed while scores are being saved is saved after them. */
  readonly saveStudentScore = onceAtATime(() => this.saveChanged())

  constructor(assessmentToken: string, isLive: boolean) {
    this.assessmentToken = assessmentToken
    this.isLive = isLive
    makeAutoObservable<this, 'reads' | 'heard'>(
      this,
      {
        entity: observableRef,
        grouping: observableRef,
        reads: false,
        heard: false,
        follow: false,
        saveStudentScore: false,
      },
      { autoBind: true },
    )
  }

  get students(): StudentResult[] {
    const byId = new Map(this.entity?.studentResults.map((student) => [student.id, student]))
    return this.order.flatMap((id) => byId.get(id) ?? [])
  }

  get hasRetries(): boolean {
    return this.students.some(({ responses }) => responses.some(({ retryCount }) => retryCount > 0))
  }

  /** Answers that wait for a score. */
  get waiting(): QuestionResult[] {
    return this.listByQuestion().filter(waits)
  }

  /** Of all points. */
  get maximum(): number {
    return round(sum(this.entity!.activities.map(({ maxScore }) => maxScore)), -2)
  }

  get isDirty(): boolean {
    return this.pending.size > 0
  }

  nameOf(student: StudentResult): string {
    if (this.showNames) return formatUserFullname(student)
    return `${lang.assessment.resultsViewer.hiddenNameLbl} ${this.arrivals.indexOf(student.id) + 1}`
  }

  /** After a failure what was shown stays. */
  async load(): Promise<void> {
    this.heard = []
    try {
      const read = await this.reads.run(() => engine.getAssessmentResultSnapshot(this.assessmentToken))
      if (read) this.take(read.answer)
    } catch (reason) {
      const isGone = reason === MESSAGE_KEYS.accessDenied
      this.set({ failure: isGone ? lang.drive.list.deniedDescription : describeEngineFailure(reason) })
    }
  }

  /** Choosing the same field again turns the order round. */
  sortBy(field: SortField): void {
    if (field === this.sortField) this.sortDirection = this.sortDirection === 'asc' ? 'desc' : 'asc'
    this.sortField = field
    this.order = this.sorted(this.entity?.studentResults ?? [])
  }

  toggle(name: Switch): void {
    this[name] = !this[name]
    if (name === 'zoomed') writeCookie(ZOOM_COOKIE, String(this.zoomed), 365)
  }

  /** Gives whether it did. Scores that are being saved hold nobody up. */
  async select(cell?: Cell): Promise<boolean> {
    const isFree = !this.isDirty || this.isSaving || (await this.confirmLeaving())
    if (isFree) this.set({ selected: cell, showLegend: false })
    return isFree
  }

  /** Opens the first question with answers that wait for a score, or closes it and shows the whole table again. */
  async toggleScoring(): Promise<void> {
    const [first] = this.scoringOnly ? [] : this.waiting
    if (await this.select(first && { questionId: first.questionId })) this.toggle('scoringOnly')
  }

  /** Asks before scores that aren't saved are dropped. */
  async confirmLeaving(): Promise<boolean> {
    if (!this.isDirty) return true
    const { pendingTitle: title, pendingMsg: body, ...texts } = lang.assessment.resultsViewer.scoring
    const isGivenUp = await isSure({ title, body, act: texts.pendingYesText, stay: texts.pendingNoText, isFinal: true })
    if (isGivenUp) this.dropPending([...this.pending.keys()])
    return isGivenUp
  }

  /** It is saved before it is shown. */
  async makeGrouping(): Promise<void> {
    if (!this.entity || this.isGrouping || this.grouping) return
    this.isGrouping = true
    try {
      this.set({ grouping: await createGrouping(this.entity) })
    } catch (reason) {
      ErrorLog.warn('ResultsStore -> makeGrouping', reason)
      showError(lang.class.grouping.errors.save)
    }
    this.set({ isGrouping: false })
  }

  scoreTextOf(response: QuestionResult): string {
    return this.pending.get(keyOf(response)) ?? formatPoints(response.score)
  }

  typeScore(response: QuestionResult, text: string): void {
    if (text === formatPoints(response.score)) this.pending.delete(keyOf(response))
    else {
      if (!this.pending.has(keyOf(response))) this.seen.set(keyOf(response), response.lastUpdatedOn)
      this.pending.set(keyOf(response), text)
    }
  }

  /** Until it is ended, typed scores outlast the page: a phone may throw it away before they are saved. */
  keepTyped(): () => void {
    const key = `${UserStore.userId()}/${this.assessmentToken}`
    const { place, typed = [] } = drafts.get(key) ?? {}
    this.set({ ...place })
    for (const [field, text, lastUpdatedOn] of typed) {
      this.pending.set(field, text)
      this.seen.set(field, lastUpdatedOn)
    }
    const stopKeeping = autorun(() => {
      const { selected, showNames, pending, seen } = this
      const typed = Array.from(pending, ([field, text]): Scoring['typed'][0] => [field, text, seen.get(field)])
      if (typed.length > 0) drafts.set(key, { place: { selected, showNames }, typed })
      else drafts.delete(key)
    })
    const forget = drafts.hold(key)
    return () => {
      stopKeeping()
      forget()
    }
  }

  /** Whether a typed score lies between 0 and the question's maximum. An empty field takes the teacher's score back. */
  isValid(response: QuestionResult): boolean {
    const text = this.pending.get(keyOf(response))
    const maximum = this.entity?.activities.find(({ id }) => id === response.questionId)?.maxScore ?? 0
    const score = text?.trim() ? (readNumber(text) ?? -1) : 0
    return score >= 0 && score <= maximum
  }

  /**
   * Saves, and gives the next answer that waits for a score, which is then on show: in the same question, or else in another.
   * Beside all answers of one student, only those are meant.
   */
  scoreNext(response: QuestionResult): QuestionResult | undefined {
    void this.saveStudentScore()
    if (!this.listChanged().every(this.isValid)) return undefined
    const { studentId, questionId } = this.selected ?? {}
    const all = this.listByQuestion()
    const place = all.findIndex((one) => keyOf(one) === keyOf(response))
    const next = [...all.slice(place + 1), ...all.slice(0, place)].find(
      (one) => waits(one) && !this.pending.has(keyOf(one)) && (questionId || one.studentId === studentId),
    )
    if (next && questionId)
      this.selected = { questionId: next.questionId, ...(studentId && { studentId: next.studentId }) }
    return next
  }

  private async saveChanged(): Promise<void> {
    const changed = this.listChanged()
    if (changed.length === 0) return
    const { success, fail } = lang.assessment.builder.toasters.scores
    clearNotices()
    if (!changed.every(this.isValid)) return void showError(lang.assessmentPlayer.errors.invalidScore)
    const typed = new Map(this.pending)
    const scores: HandScore[] = changed.map((response) => ({
      studentAssessmentToken: response.studentAssessmentToken,
      questionId: response.questionId,
      lastUpdatedOn: this.seen.get(keyOf(response)),
      score: readNumber(typed.get(keyOf(response))!) ?? null,
    }))
    this.isSaving = true
    try {
      for (const response of await engine.scoreStudentActivity(scores)) {
        this.updateStudentResponse(response)
        this.seen.set(keyOf(response), response.lastUpdatedOn)
      }
      // What was typed meanwhile is still to be saved.
      this.dropPending([...typed.keys()].filter((key) => typed.get(key) === this.pending.get(key)))
      showNotice({ type: 'success', text: success })
      await this.load()
    } catch (reason) {
      ErrorLog.warn('ResultsStore -> saveStudentScore', reason)
      showError(fail)
      // An answer may be gone, and the school takes all scores or none.
      if (hasError(reason, ENGINE_REFUSALS.invalidScore)) await this.load()
    } finally {
      this.set({ isSaving: false })
    }
  }

  updateStudentResponse(response: QuestionResult): void {
    this.changeStudent(response.studentId, (student) => {
      const responses = student.responses.map((one) => (one.questionId === response.questionId ? response : one))
      const total = round(sum(responses.map(({ score }) => score || 0)), -2)
      return { responses, totalScore: student.totalScore === null ? null : total }
    })
  }

  onSetCurrentQuestion({ studentId, questionId }: { studentId: string; questionId: string | null }): void {
    this.changeStudent(studentId, () => ({ currentQuestionId: questionId, hasStarted: true }))
  }

  onStudentDidFinish(studentId: string): void {
    this.changeStudent(studentId, () => ({ currentQuestionId: null, hasCompleted: true }))
  }

  set(changes: Partial<ResultsStore>): void {
    Object.assign(this, changes)
  }

  /** Somebody who isn't listed yet comes with a reload. */
  private changeStudent(id: string, change: Change): void {
    const { entity } = this
    this.heard.push([id, change])
    if (!entity?.studentResults.some((student) => student.id === id)) return void this.follow()
    this.entity = withChange(entity, id, change)
  }

  private listByQuestion(): QuestionResult[] {
    return this.entity!.activities.flatMap((_, place) => this.students.map(({ responses }) => responses[place]!))
  }

  private listChanged(): QuestionResult[] {
    return this.students.flatMap(({ responses }) => responses.filter((one) => this.pending.has(keyOf(one))))
  }

  private take(entity: AssessmentResultSnapshot): void {
    const newcomers = entity.studentResults.filter(({ id }) => !this.order.includes(id))
    this.order.push(...this.sorted(newcomers))
    this.arrivals.push(...newcomers.map(({ id }) => id))
    const current = this.heard.reduce((read, [id, change]) => withChange(read, id, change), entity)
    Object.assign(this, { entity: current, loadedAt: schoolNow(), failure: '' })
    // Work that was given back may begin anew, without the answer for which a score was typed.
    const responses = entity.studentResults.flatMap((student) => student.responses)
    const answered = new Set(responses.filter(({ scoreStatus }) => scoreStatus !== 'NOT_SCORED').map(keyOf))
    this.dropPending([...this.pending.keys()].filter((key) => !answered.has(key)))
  }

  /** The school lists students by name. Nothing is known yet of how those do who haven't started: they come last. */
  private sorted(students: readonly StudentResult[]): string[] {
    const byStruggle = this.sortField === 'struggleFactor'
    const rising = students.toSorted((a, b) => (byStruggle ? a.struggleFactor - b.struggleFactor : 0))
    const all = this.sortDirection === 'asc' ? rising : rising.reverse()
    const ordered = byStruggle ? [...all.filter(isUnderWay), ...all.filter((one) => !isUnderWay(one))] : all
    return ordered.map(({ id }) => id)
  }

  private dropPending(keys: string[]): void {
    for (const key of keys) this.pending.delete(key)
  }
}

function withChange(entity: AssessmentResultSnapshot, id: string, change: Change): AssessmentResultSnapshot {
  const studentResults = entity.studentResults.map((one) => (one.id === id ? { ...one, ...change(one) } : one))
  return { ...entity, studentResults }
}

const keyOf = ({ studentAssessmentToken, questionId }: QuestionResult) => `${studentAssessmentToken}/${questionId}`

const waits = (response: QuestionResult) => statusOf(response) === 'SCORABLE'

const isUnderWay = ({ hasStarted }: StudentResult) => hasStarted
