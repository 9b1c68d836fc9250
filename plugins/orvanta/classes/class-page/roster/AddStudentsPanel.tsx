/*
 * Lets a teacher enter new students as rows of first and last names, by typing or by pasting a
 * list. The rows are the only store of names: names, fault and the two lists of doubles are worked
 * out from them at each reading. Changes from the form go through setRows, which keeps an empty
 * row at the end. On submit a fault stops the request and gets the focus, while doubles are merely
 * mentioned. If the server finds names it already knows, enrol asks the teacher who is meant and
 * sends the list again.
 */
import type { ReactNode } from 'react'
import { FormPanel } from '#drive/FormPanel.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { listNames } from '#foundation/locale/listNames.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { envelopeOf, errorKeysOf } from '#foundation/rest/post.ts'
import { fullNameKey } from '#foundation/users/samePerson.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import {
  CLASS_REFUSALS,
  type DoubtfulName,
  type ListedName,
  LONGEST_NAME,
  MOST_NEW_STUDENTS,
  type StudentRecord,
} from '#tenant-server/contract/classes.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { SectionService } from '../services/SectionService.ts'
import { ErrorBlock } from '../shell/blocks.tsx'
import { askWhoIsMeant } from './askWhoIsMeant.tsx'
import { PasteStudentsPanel } from './PasteStudentsPanel.tsx'
import { type Name, readNames } from './readNames.ts'

/**
 * The key stays with a row while its names change, so React keeps the same inputs and the focus in
 * them.
 */
type NameRow = Name & { key: number }

const FIELDS = ['firstName', 'lastName'] as const
/**
 * Shared by all panels of the page, so no two rows made by toRow have the same key.
 */
let nextKey = 1

/** Enough of a name that is too long to find it in the list. */
const SHOWN_LETTERS = 40

/**
 * Spaces around a name don't count. The inputs limit what is typed, but not a value that was set
 * from a pasted list.
 */
const isTooLong = (text: string) => text.trim().length > LONGEST_NAME
const isBlank = (row: Name) => FIELDS.every((field) => !row[field].trim())
const isComplete = (row: Name) => FIELDS.every((field) => row[field].trim())
const toRow = (name: Name = { firstName: '', lastName: '' }): NameRow => ({ ...name, key: nextKey++ })

/** Rows of names, typed or pasted, that become the students of a class. An empty row always waits at the end. */
export class AddStudentsPanel extends FormPanel {
  declare classId: string
  /** Who is in the class by now. Somebody else may be adding the same list. */
  declare listStudents: () => StudentRecord[]
  declare rows: NameRow[]

  override get EVENTS() {
    return { ...super.EVENTS, STUDENTS_ADDED: 'students:added' }
  }

  override init(options: object): void {
    super.init(options)
    // An empty list still gives one row to type in.
    this.setRows([])
  }

  get names(): NameRow[] {
    // A row with only one of its two names is kept, so that fault can object to it. Rows holding
    // nothing but spaces are dropped.
    return this.rows.filter((row) => !isBlank(row))
  }

  get fault(): string | undefined {
    const { nameRequired, add } = this.lang.class.roster
    // Only one fault is told at a time: too many names first, then those that are too long, then
    // missing ones. With no names at all there is no fault, and the submit button is held back by
    // isDirty instead.
    if (this.names.length > MOST_NEW_STUDENTS) return stringFormat(add.tooMany, MOST_NEW_STUDENTS)
    const long = this.names.filter((row) => FIELDS.some((field) => isTooLong(row[field])))
    if (long.length > 0) {
      const starts = long.map((name) => `${formatUserFullname(name).slice(0, SHOWN_LETTERS)}…`)
      return stringFormat(add.tooLong, LONGEST_NAME, listNames(starts))
    }
    return this.names.every(isComplete) ? undefined : nameRequired
  }

  /** Names that would be in the class twice. It may have two children of one name, but mostly it is a mistake. */
  get repeatedNames(): string[] {
    // Compares by fullNameKey rather than by the text itself, and returns the names as the class
    // has them.
    const typed = new Set(this.names.map(fullNameKey))
    return this.listStudents()
      .filter((student) => typed.has(fullNameKey(student)))
      .map(formatUserFullname)
  }

  /** Mostly a list that was pasted twice. */
  get namesTypedTwice(): string[] {
    const keys = this.names.map(fullNameKey)
    // Names a double only from its second appearance on: of Nia, Mila, Nia just the last is
    // returned.
    return this.names.filter((name, place) => keys.indexOf(fullNameKey(name)) < place).map(formatUserFullname)
  }

  override isDirty(): boolean {
    return this.names.length > 0
  }

  protected override get draftSubject(): string {
    return `students of ${this.classId}`
  }

  protected override get draft(): Name[] {
    return this.names
  }

  protected override takeDraft(names: Name[]): void {
    // Each name gets a new key, which overrides one that came along in the draft and might clash
    // with a key given out on this page.
    this.setRows(names.map((name) => toRow(name)))
  }

  override _onPrimaryActionClick(): void {
    // From here on the faulty fields are marked and the message is shown, also while the teacher
    // is correcting them.
    this.wasSubmitted = true
    if (this.fault) {
      this.showFault()
      return
    }
    // Leaves out the key, which matters to the form alone.
    const names = this.names.map(({ firstName, lastName }) => ({ firstName, lastName }))
    void this.submit(async () => {
      const students = await enrol(this.classId, names)
      // The teacher has backed out of the question, so the panel stays open with the names, and no
      // event is sent.
      if (!students) return
      this.trigger(this.EVENTS.STUDENTS_ADDED, { students })
      this.close()
    }, this.lang.class.roster.add.error)
  }

  override _tplContent(): ReactNode {
    const texts = this.lang.class.roster
    // The button asks only whether there are names, not whether they are right: pressing it is
    // what brings the fault to light.
    return (
      <PanelFrame {...this.frame} title={texts.addBtn} submitText={texts.add.submit} canSubmit={this.isDirty()}>
        <div className="ov-buttons">
          <Button icon="p-icon-paste" text={texts.detail.menu.copyPasteMenuItem.titleBtn} action={() => this.paste()} />
          {this.isDirty() && (
            <Button buttonType={3} icon="p-icon-exchange" text={texts.add.swap} action={() => this.swapNames()} />
          )}
        </div>
        {this.wasSubmitted && this.fault && <ErrorBlock>{this.fault}</ErrorBlock>}
        <div className="ov-stack mod-tight">
          <div className="ov-roster-names__row ov-class-label" aria-hidden>
            <span>{texts.firstName}</span>
            <span>{texts.lastName}</span>
          </div>
          {this.rows.map((row, index) => this.renderRow(row, index + 1))}
        </div>
        <div className="ov-roster-names__doubts ov-muted" role="status">
          {this.repeatedNames.length > 0 && <p>{stringFormat(texts.add.repeated, listNames(this.repeatedNames))}</p>}
          {this.namesTypedTwice.length > 0 && <p>{stringFormat(texts.add.twice, listNames(this.namesTypedTwice))}</p>}
        </div>
      </PanelFrame>
    )
  }

  private renderRow(row: NameRow, number: number): ReactNode {
    const texts = this.lang.class.roster
    // Finds the row by identity and copies it with its key. Typing in the empty last row makes
    // setRows add a new one beneath it.
    const change = (field: keyof Name, text: string) =>
      this.setRows(this.rows.map((other) => (other === row ? { ...row, [field]: text } : other)))
    // A blank row isn't marked as invalid, since names skips it as well. showFault looks for this
    // very mark. The last row has no remove button, as setRows would put another empty one in its
    // place.
    return (
      <fieldset key={row.key} className="ov-roster-names__row" aria-label={stringFormat(texts.add.row, number)}>
        {FIELDS.map((field) => (
          <input
            key={field}
            className="form-control"
            dir="auto"
            autoComplete="off"
            maxLength={LONGEST_NAME}
            aria-label={texts[field]}
            aria-invalid={this.wasSubmitted && !isBlank(row) && (!row[field].trim() || isTooLong(row[field]))}
            value={row[field]}
            onChange={({ target }) => change(field, target.value)}
          />
        ))}
        {number < this.rows.length && (
          <Button
            buttonType={3}
            icon="p-icon-times"
            tooltip={stringFormat(texts.add.removeRow, number)}
            action={() => this.setRows(this.rows.filter((other) => other !== row))}
          />
        )}
      </fieldset>
    )
  }

  private setRows(rows: NameRow[]): void {
    // Looks at the last row only: a blank one further up stays where it is, so rows don't jump
    // while somebody is clearing a field.
    const last = rows.at(-1)
    this.rows = last && isBlank(last) ? rows : [...rows, toRow()]
  }

  private paste(): void {
    const panel = new PasteStudentsPanel({ classId: this.classId })
    panel.bind(panel.EVENTS.PASTE_STUDENTS, ({ pasteArray }: { pasteArray: string[] }) => {
      // Pasted names come after those already entered. Starting from names rather than rows
      // removes the blank ones, which would otherwise be left in between.
      this.setRows([...this.names, ...readNames(pasteArray, this.lang.class.roster).map((name) => toRow(name))])
      // What the teacher has to complete is marked at once.
      if (!this.fault) return
      this.wasSubmitted = true
      this.showFault()
    })
    this.prompt(panel)
  }

  /** A list may have them the other way round. */
  private swapNames(): void {
    // Swaps every row at once, so a second click restores the list. The keys stay the same.
    this.setRows(this.rows.map((row) => ({ ...row, firstName: row.lastName, lastName: row.firstName })))
  }

  /** The first name that is missing may be far down the list. */
  private showFault(): void {
    // Waits for the next frame, so that the marks set by the latest change can be in the page. If
    // there are just too many names, no field is marked and the focus stays.
    requestAnimationFrame(() => this.element?.querySelector<HTMLElement>('[aria-invalid=true]')?.focus())
  }
}

/** Puts the names on the class's list, or nothing once the teacher has given up. */
async function enrol(classId: string, names: ListedName[]): Promise<StudentRecord[] | undefined> {
  try {
    // The await is needed: without it a rejection would pass by the catch below.
    return await SectionService.enrollStudents(classId, names)
  } catch (failure) {
    // Any other failure goes on to the caller, whose submit has the error text for it.
    if (!errorKeysOf(failure).includes(CLASS_REFUSALS.knownNames)) throw failure
    const doubts = (envelopeOf(failure)!.data as { names: DoubtfulName[] }).names
    const meant = await askWhoIsMeant(doubts)
    if (!meant) return undefined
    // Answers are found by a name's place in the list, so the list must keep its order between the
    // request and the question. The call repeats itself, so if the server still has doubts, the
    // teacher is asked again.
    return enrol(
      classId,
      names.map((name, place) => ({ ...name, sameAs: meant.get(place) })),
    )
  }
}
