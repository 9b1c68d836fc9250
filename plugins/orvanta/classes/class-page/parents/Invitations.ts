/*
 * Collects the addresses a teacher types for parents, checks them and posts them, either student
 * by student or for the class as a whole. The mode decides which fields exist, while texts keeps
 * what was typed under each field's name, also across a change of mode. A send reads only the
 * fields of the current mode and can stop before anything is posted. Otherwise the server's
 * refusals are sorted into three lists, and from these the fields are refilled with what was
 * refused.
 */
import { makeAutoObservable, observableRef } from 'mobx'
import { isEmailAddress, listPieces } from '#drive/details/emailAddresses.ts'
import { showSuccess } from '#drive/notices.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import {
  CLASS_REFUSALS,
  type InvitationResult,
  MOST_INVITATIONS,
  type StudentRecord,
} from '#tenant-server/contract/classes.ts'
import { ParentInviteService, type StudentInvitation } from './ParentInviteService.ts'

export const INVITE_PANEL_CONSTANTS = {
  MODE: {
    INDIVIDUAL_INVITE: 'individual-invite-mode',
    EMPTY_INVITE: 'empty-invite-mode',
    SINGLE_INVITE: 'single-invite-mode',
  },
} as const

const { MODE } = INVITE_PANEL_CONSTANTS
type Mode = (typeof MODE)[keyof typeof MODE]

/** Names the one field of the whole class; every other field is named by its student. */
export const WHOLE_CLASS = ''

/** The addresses that a teacher types for parents. Each field keeps its text, and only those on show are sent. */
export class Invitations {
  mode: Mode
  studentsWithoutParents: StudentRecord[] = []
  invalidEmailList: string[] = []
  linkedEmailList: string[] = []
  unreachedEmailList: string[] = []
  readonly texts = new Map<string, string>()
  private lastChanged: string | undefined = undefined
  private readonly classId: string
  private readonly student: StudentRecord | undefined

  constructor(classId: string, student?: StudentRecord) {
    this.classId = classId
    this.student = student
    this.mode = student ? MODE.SINGLE_INVITE : MODE.INDIVIDUAL_INVITE
    // Comes after mode is set, since MobX marks only the properties that are there by then. The
    // roster is watched by reference: a new array is noticed, a change inside it isn't. autoBind
    // lets takeRoster, selectMode and type be handed over as bare functions.
    makeAutoObservable<this, 'student'>(
      this,
      { studentsWithoutParents: observableRef, student: false },
      { autoBind: true },
    )
  }

  /** Those who have a field in this mode. */
  get students(): StudentRecord[] {
    if (this.student) return [this.student]
    return this.mode === MODE.INDIVIDUAL_INVITE ? this.studentsWithoutParents : []
  }

  get hasTabs(): boolean {
    return !this.student && this.studentsWithoutParents.length > 0
  }

  /** Follows the field that was changed last. */
  get canSend(): boolean {
    // A restored text may belong to a student who has no field at the moment, so having text isn't
    // enough: the field must also be one of this mode.
    return (
      this.lastChanged !== undefined &&
      this.fields.includes(this.lastChanged) &&
      Boolean(this.texts.get(this.lastChanged))
    )
  }

  private get fields(): string[] {
    return this.mode === MODE.EMPTY_INVITE ? [WHOLE_CLASS] : this.students.map(({ id }) => id)
  }

  takeRoster(roster: StudentRecord[]): void {
    this.studentsWithoutParents = roster.filter(({ parentCount }) => parentCount === 0)
    // For a single student the mode is fixed. Otherwise a roster in which everybody has a parent
    // leaves no student fields, so the field of the whole class takes their place.
    if (!this.student && !this.hasTabs) this.mode = MODE.EMPTY_INVITE
  }

  selectMode(mode: Mode): void {
    this.mode = mode
    // Picks the last filled field of the new mode, so that canSend no longer answers for the mode
    // just left. If none is filled, this is undefined and canSend is false.
    this.lastChanged = this.fields.findLast((field) => this.texts.get(field))
    // An empty result clears all three lists and shows no notice.
    this.takeErrors({ errors: [] })
  }

  type(field: string, text: string): void {
    this.texts.set(field, text)
    this.lastChanged = field
  }

  /** True when every invitation has left. One faulty address holds all back. */
  async send(): Promise<boolean> {
    // A comma at the end leaves an empty address, which fails the check.
    const entries = this.fields
      .filter((field) => this.texts.get(field))
      .map((studentId) => ({ studentId, emails: listPieces(this.texts.get(studentId)!) }))
    const emails = entries.flatMap((entry) => entry.emails)
    // Drops the refusals of an earlier attempt before this one is checked.
    this.takeErrors({ errors: [] })
    this.invalidEmailList = emails.filter((email) => !isEmailAddress(email))
    // Nothing has been posted by now, and the texts stay as they were typed.
    if (emails.length === 0 || this.invalidEmailList.length > 0) return false
    if (emails.length > MOST_INVITATIONS) {
      showError(stringFormat(lang.class.invitePanel.tooMany, MOST_INVITATIONS))
      return false
    }
    // If the post throws, the lines below are skipped and the fields keep all their addresses.
    const result = await (this.mode === MODE.EMPTY_INVITE
      ? ParentInviteService.sendInviteBySection(this.classId, emails)
      : ParentInviteService.sendInviteByStudent({ sectionId: this.classId, parentStudentInviteDTOList: entries }))
    this.takeErrors(result)
    // Reads the three lists, so it has to follow takeErrors.
    this.keepRefused(entries)
    if (result.errors.length === 0) showSuccess(lang.class.invitePanel.toasterSuccess)
    return result.errors.length === 0
  }

  private takeErrors({ errors }: InvitationResult): void {
    const { toasterErrorLink, toasterError } = lang.class.invitePanel
    // Compares only the first key of an error. A kind that doesn't occur gives an empty list,
    // which also wipes the previous one.
    const emailsOf = (key: string) => errors.find(({ errorMsgKeys }) => errorMsgKeys[0] === key)?.data.emails ?? []
    this.invalidEmailList = emailsOf(CLASS_REFUSALS.parentAddress)
    this.linkedEmailList = emailsOf(CLASS_REFUSALS.parentLinked)
    this.unreachedEmailList = emailsOf(CLASS_REFUSALS.parentUnreached)
    if (this.linkedEmailList.length > 0) showError(toasterErrorLink)
    if (this.invalidEmailList.length > 0 || this.unreachedEmailList.length > 0) showError(toasterError)
  }

  /** Whoever has got an invitation isn't sent another one when the rest is corrected. */
  private keepRefused(entries: readonly StudentInvitation[]): void {
    const refused = [...this.invalidEmailList, ...this.linkedEmailList, ...this.unreachedEmailList]
    for (const { studentId, emails } of entries) {
      // With a, b and c typed and only b refused, the field now reads "b". With none refused it
      // becomes empty and is left out of the next send.
      this.texts.set(studentId, emails.filter((email) => refused.includes(email)).join(', '))
    }
  }
}
