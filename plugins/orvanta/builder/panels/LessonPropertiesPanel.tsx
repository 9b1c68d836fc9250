/*
 * Edits the lesson's properties as a set of changes laid over the lesson, so that only touched
 * fields are saved. Every field goes through one change function, which also remembers the
 * description or notes from which an edit began. Online, unsaved changes are kept as a draft and
 * guard the page against being left; in the local app they are registered as a form that is saved
 * with the whole file. Saving and cancelling both end by emptying the changes and the remembered
 * texts.
 */
import { useEffect, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { isSameProperty } from '#foundation/utils/isSameProperty.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { registerForm } from '#lesson/stage/card/pendingChanges.ts'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { useDraft } from '#ui-kit/modals/useDraft.ts'
import { useUnsaved } from '#ui-kit/modals/useUnsaved.ts'
import { GradeLevelPicker, LanguagePicker, RegionPicker, SubjectPicker } from '#ui-kit/pickers/plain/plainPickers.tsx'
import { TagPicker } from '#ui-kit/pickers/plain/TagPicker.tsx'
import { StandardsPicker } from '#ui-kit/pickers/standards/StandardsPicker.tsx'
import { NotesField } from './NotesField.tsx'
import { Panel } from './Panel.tsx'

interface LessonPropertiesPanelProps {
  lesson: Lesson
  isLocalApp: boolean
  /** With only what the teacher has changed, so that a co-editor's new name isn't taken back. */
  onSave: (changes: Partial<Lesson>, seen: Record<string, string>) => unknown
  onCancel: () => unknown
}

/**
 * Kept together, since a restored change still needs the text from which it was made.
 */
interface Draft {
  changes: Partial<Lesson>
  seen: Record<string, string>
}

export default function LessonPropertiesPanel({ lesson, isLocalApp, onSave, onCancel }: LessonPropertiesPanelProps) {
  // The lesson's id is part of the key, so a draft comes back only for the lesson in which it was
  // begun.
  const [begun, keep] = useDraft<Draft>(`properties of ${lesson.id}`)
  const [changes, setChanges] = useState(begun?.changes ?? {})
  // Compares values instead of asking whether anything was touched: a field that is set back to
  // the lesson's value no longer counts, though it stays among the changes.
  const isChanged = Object.entries(changes).some(
    ([name, value]) => !isSameProperty(name, value, lesson[name as keyof Lesson]),
  )
  useUnsaved(isChanged && !isLocalApp)
  // Untouched fields come from the lesson at each render, so a co-editor's change to them shows at
  // once, while one's own changes stay on top.
  const shown = { ...lesson, ...changes }
  const texts = lang.builder.form
  const notesLabel = lang.lesson.builder.properties.notes
  const hasName = Boolean(shown.name?.trim())
  /** The texts from which changed ones were made: a co-editor who was away may change the lesson's meanwhile. */
  const seen = useRef(begun?.seen ?? {})
  const change = (more: Partial<Lesson>) => {
    // Only the first change of a text is noted. With notes "A", typing "AB" records "A", and going
    // on to "ABC" leaves that as it is. A missing text is recorded as empty, which later changes
    // don't overwrite either.
    for (const field of ['description', 'notes'] as const)
      if (field in more) seen.current[field] ??= lesson[field] ?? ''
    // Built on the state before it, so that two changes made ahead of the next render are both
    // kept.
    setChanges((before) => ({ ...before, ...more }))
  }
  // The callback runs first. The remembered texts are then replaced by a new object instead of
  // being emptied, so the one handed to onSave keeps its contents.
  const closing = (close: () => unknown) => () => {
    close()
    setChanges({})
    seen.current = {}
  }
  // The name is trimmed, and left out if nothing remains: " Halves " is saved as "Halves". The
  // button is disabled for a blank name, but a registered form is saved without it, and then the
  // other changes go out and the old name stays.
  const { name, ...others } = changes
  const saved = { ...others, ...(name?.trim() && { name: name.trim() }) }
  const save = closing(() => onSave(saved, seen.current))
  // A lesson file is saved, or left, as a whole.
  useEffect(() => (isLocalApp && isChanged ? registerForm(save, saved) : undefined))
  // Has no dependency list because the remembered texts live in a ref, whose changes cause no
  // render of their own. Once nothing is changed, undefined takes the place of the draft, which
  // also happens after saving or cancelling.
  useEffect(() => keep(isChanged && !isLocalApp ? { changes, seen: seen.current } : undefined))
  return (
    <Panel
      title={lang.tools.lessonProperties}
      submitText={lang.builder.save.save}
      canSubmit={hasName}
      onSubmit={save}
      onCancel={closing(onCancel)}
    >
      <Field label={texts.titleLbl} error={!hasName && lang.lesson.builder.properties.nameMissing}>
        {({ id }) => (
          <input
            id={id}
            className="form-control"
            required
            maxLength={255}
            value={shown.name ?? ''}
            onChange={({ target }) => change({ name: target.value })}
          />
        )}
      </Field>
      <Field label={texts.descriptionLbl}>
        {({ id }) => (
          <textarea
            id={id}
            className="form-control"
            rows={3}
            maxLength={20_000}
            value={shown.description ?? ''}
            onChange={({ target }) => change({ description: target.value })}
          />
        )}
      </Field>
      <Field label={notesLabel}>
        {() => (
          <NotesField
            aria-label={notesLabel}
            value={shown.notes}
            disableAddResources={isLocalApp}
            onChange={(event) => change({ notes: event.getData() })}
          />
        )}
      </Field>
      {!isLocalApp && <SchoolPickers lesson={shown} onChange={change} />}
    </Panel>
  )
}

/** The properties whose choices come from the school's server. An emptied one is sent as null. */
function SchoolPickers({ lesson, onChange }: { lesson: Lesson; onChange: (changes: Partial<Lesson>) => void }) {
  const texts = lang.builder.form
  // Ties a picker to one property by name. Null instead of undefined keeps an emptied property in
  // the data, as JSON leaves undefined fields out. Tags don't use this, since their list is joined
  // into one string: "a" and "b" become "a,b".
  const bind = <Name extends string>(id: string, name: Name) => ({
    id,
    value: lesson[name],
    onChange: (value: unknown) => onChange({ [name]: value ?? null }),
  })
  return (
    <>
      <Field label={texts.subjectLbl}>{({ id }) => <SubjectPicker {...bind(id, 'subject')} />}</Field>
      <Field label={texts.gradesLbl}>{({ id }) => <GradeLevelPicker {...bind(id, 'gradeLevels')} />}</Field>
      <Field label={texts.languageLbl}>{({ id }) => <LanguagePicker {...bind(id, 'language')} />}</Field>
      <Field label={texts.regionsLbl}>{({ id }) => <RegionPicker {...bind(id, 'regions')} />}</Field>
      <Field label={texts.standardsLbl}>{({ id }) => <StandardsPicker {...bind(id, 'learningStandardItems')} />}</Field>
      <Field label={texts.tagsLbl}>
        {({ id }) => <TagPicker id={id} value={lesson.tags} onChange={(tags) => onChange({ tags: tags.join(',') })} />}
      </Field>
    </>
  )
}
