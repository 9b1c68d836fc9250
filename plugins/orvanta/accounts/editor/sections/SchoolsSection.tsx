/*
 * Loads a user's schools, lets her remove some, find others by search or type one in, and saves
 * the list when the page asks for it. The form keeps the stored list, the edited list and the
 * typed entry as separate states. From the last two it derives on each render the list that would
 * be saved, which drives the change mark, the limit message and the save alike. The search and the
 * entry fields hand their school up to the form, which adds it unless its key is there already.
 */
import { type KeyboardEvent, type ReactNode, useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { type ChosenSchool, SCHOOL_LIMITS } from '#tenant-server/contract/schools.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { ValidationMessage } from '#ui-kit/elements/form/messages.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { AccountEditorService } from '../AccountEditorService.ts'
import { tellSaved } from '../AccountEditorStore.ts'
import { useSectionField } from '../fields/AccountSectionForm.tsx'
import { type SectionProps, useOwnSave } from './section.ts'

const BLANK: ChosenSchool = { name: '', city: '', postalCode: '' }

/**
 * The id decides where there is one, otherwise the exact text: 'Hill', 'Ulm' and '12' give
 * 'Hill,Ulm,12'.
 */
const keyOf = ({ id, name, city, postalCode }: ChosenSchool) => id ?? [name, city, postalCode].join()
/**
 * Sorted, so that a school that is removed and added again doesn't count as a change because of
 * its new place.
 */
const keysOf = (schools: readonly ChosenSchool[]) => schools.map(keyOf).sort().join('\n')

/** The schools at which a user teaches: those that are known already, and any that she enters. */
export function SchoolsSection({ store }: SectionProps) {
  const { value, hasFailed, reload } = useLoaded('own', AccountEditorService.getSchools)
  if (hasFailed) return <ListFailure onRetry={reload} />
  // The form mounts only once the list is there, since it takes `loaded` as its first state and
  // ignores later values.
  return value && <SchoolsForm store={store} loaded={value} />
}

function SchoolsForm({ store, loaded }: SectionProps & { loaded: readonly ChosenSchool[] }) {
  const texts = lang.user.editAccount.schools
  const [stored, setStored] = useState(loaded)
  const [schools, setSchools] = useState(loaded)
  const [entry, setEntry] = useState<ChosenSchool>()
  // A school that was typed is saved, whether or not it was added to the list first.
  const wanted = entry?.name.trim() ? withSchool(schools, entry) : schools
  // The typed school counts too: were the limit 5, five listed schools and a typed name would make
  // 6 and bring up the message.
  const problem =
    wanted.length > SCHOOL_LIMITS.perPerson ? stringFormat(texts.tooMany, SCHOOL_LIMITS.perPerson) : undefined
  useSectionField('schools', keysOf(wanted) !== keysOf(stored), problem)
  useOwnSave(store, async () => {
    // If this rejects, nothing below runs and the edits stay as they are.
    const saved = await AccountEditorService.saveSchools(wanted)
    setStored(saved)
    // Takes the saved list only while the list is still the one of the render that saved.
    // Otherwise a school added or removed during the save would be undone.
    setSchools((present) => (present === schools ? saved : present))
    // Typing makes a new entry object, so text that was entered during the save is kept.
    setEntry((present) => (present === entry ? undefined : present))
    tellSaved()
    return true
  })
  // Moves the entry into the list. What would be saved stays the same, as `wanted` holds it
  // already.
  const addEntry = () => {
    setSchools(wanted)
    setEntry(undefined)
  }
  return (
    <>
      {schools.length === 0 && <p className="ov-muted">{texts.none}</p>}
      <SchoolList
        schools={schools}
        action={texts.removeBtn}
        icon="p-icon-times"
        onAction={(school) => setSchools(schools.filter((other) => other !== school))}
      />
      <ValidationMessage valid={!problem} message={problem} />
      <SchoolSearch chosen={schools} onAdd={(school) => setSchools(withSchool(schools, school))} />
      {entry ? (
        <SchoolEntry entry={entry} onChange={setEntry} onAdd={addEntry} />
      ) : (
        <Button buttonType={3} icon="p-icon-plus" text={texts.enterBtn} action={() => setEntry(BLANK)} />
      )}
    </>
  )
}

/**
 * Gives back the same array for a known key, so that setting it as state changes nothing.
 */
function withSchool(schools: readonly ChosenSchool[], school: ChosenSchool): readonly ChosenSchool[] {
  return schools.some((other) => keyOf(other) === keyOf(school)) ? schools : [...schools, school]
}

/**
 * `action` is the button's text. `onAction` gets the very object from `schools`, on which the form
 * relies when it removes by identity.
 */
interface SchoolListProps {
  schools: readonly ChosenSchool[]
  action: string
  icon: string
  onAction: (school: ChosenSchool) => unknown
}

function SchoolList({ schools, action, icon, onAction }: SchoolListProps) {
  if (schools.length === 0) return null
  return (
    <ul className="ov-account-rows">
      {schools.map((school) => (
        <li key={keyOf(school)} className="ov-account-row">
          <div className="ov-grow">
            <b>{school.name}</b>
            <p className="ov-account-row__meta">{[school.city, school.postalCode].filter(Boolean).join(' ')}</p>
          </div>
          <Button buttonType={3} icon={icon} text={action} action={() => onAction(school)} />
        </li>
      ))}
    </ul>
  )
}

function SchoolSearch({
  chosen,
  onAdd,
}: {
  chosen: readonly ChosenSchool[]
  onAdd: (school: ChosenSchool) => unknown
}) {
  const texts = lang.user.editAccount.schools
  const [typed, setTyped] = useState('')
  const keywords = typed.trim()
  // Blank keywords send no request.
  const { value, hasFailed, reload } = useLoaded(keywords, () =>
    keywords ? AccountEditorService.findSchools(keywords) : undefined,
  )
  // Leaves out the hits that are chosen already. If that leaves none, the text for no hits shows
  // as well.
  const found = value?.filter(({ id }) => !chosen.some((school) => school.id === id))
  const handleAdd = (school: ChosenSchool) => {
    setTyped('')
    onAdd(school)
  }
  return (
    <OwnEnter>
      <TextField
        type="search"
        label={texts.searchLabel}
        placeholder={lang.userProfile.findSchoolPlaceHolder}
        maxLength={100}
        value={typed}
        onChange={setTyped}
      />
      {hasFailed && <ListFailure onRetry={reload} />}
      {found?.length === 0 && (
        <p className="ov-muted" role="status">
          {texts.noneFound}
        </p>
      )}
      <SchoolList schools={found ?? []} action={texts.addBtn} icon="p-icon-plus" onAction={handleAdd} />
    </OwnEnter>
  )
}

interface SchoolEntryProps {
  entry: ChosenSchool
  onChange: (entry: ChosenSchool) => void
  onAdd: () => void
}

function SchoolEntry({ entry, onChange, onAdd }: SchoolEntryProps) {
  const { schools: texts, fieldLabels: labels } = lang.user.editAccount
  const field = (name: 'name' | 'city' | 'postalCode', label: string) => (
    <TextField
      label={label}
      value={entry[name]}
      maxLength={SCHOOL_LIMITS[name]}
      onChange={(text) => onChange({ ...entry, [name]: text })}
    />
  )
  // The same test by which the form counts the entry as wanted, so adding is possible only when
  // `wanted` includes it.
  const hasName = entry.name.trim() !== ''
  return (
    <OwnEnter onEnter={hasName ? onAdd : undefined}>
      {field('name', texts.nameLabel)}
      <div className="ov-section-form__pairs">
        {field('city', labels.cityLabel)}
        {field('postalCode', labels.postalCodeLabel)}
      </div>
      <Button icon="p-icon-plus" text={texts.enterAddBtn} disabled={!hasName} action={onAdd} />
    </OwnEnter>
  )
}

/** Fields in which Enter doesn't save the section. */
function OwnEnter({ onEnter, children }: { onEnter?: () => void; children: ReactNode }) {
  const handleKeyDown = (event: KeyboardEvent) => {
    // Enter on a button inside must still press it, so only text inputs are handled.
    if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return
    // Keeps the browser from submitting a surrounding form, even where no `onEnter` is given.
    event.preventDefault()
    onEnter?.()
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: hears the keys of the fields inside
    <div className="ov-section-form ov-stack" onKeyDown={handleKeyDown}>
      {children}
    </div>
  )
}
