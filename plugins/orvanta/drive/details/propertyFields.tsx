/*
 * Draws the control for one field of an item's form, chosen by the field's name. The values belong
 * to the parent: a control shows what it is given and reports a change through `onChange`, as an
 * object with just that field. Only the cover keeps state of its own, for the time of an upload.
 * The rich text editor and the choice of classes are loaded through `Bundle`, apart from this
 * module.
 */
import { type ReactNode, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { LARGEST_UPLOAD } from '#tenant-server/contract/paths.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { FileButton } from '#ui-kit/elements/buttons/FileButton.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { Field, TextField } from '#ui-kit/elements/form/Field.tsx'
import { olderPickers } from '#ui-kit/legacy/pickers/olderPickers.ts'
import { StandardsPicker } from '#ui-kit/pickers/standards/StandardsPicker.tsx'
import type { RichTextFieldProps } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import { driveParts } from '../driveParts.ts'
import type { Standard } from '../services/DriveResource.ts'
import { thumbnailPath } from '../services/resourceAddresses.ts'
import type { FieldName, FormValues } from './formValues.ts'

/**
 * Turns the upload limit from bytes into the number shown in the cover's error: 5,242,880 bytes
 * would read as 5.
 */
const MB = 1024 * 1024

interface PropertyFieldProps {
  /**
   * Picks the control, and is also the key under which the value is read and the change reported.
   */
  field: FieldName
  values: FormValues
  /** In the place of the usual ones. */
  texts?: Partial<typeof lang.drive.details.form>
  /**
   * Shown by the text fields and the pickers made in `PropertyField`; the cover has an error of
   * its own.
   */
  error?: string
  /**
   * Gets only what has changed, so the parent has to merge it into its values.
   */
  onChange: (changes: Partial<FormValues>) => void
  /**
   * Reaches the text fields only.
   */
  onBlur?: () => void
  /** A cover is on its way. The promise tells whether it has come. */
  onUpload?: (coming: Promise<boolean>) => void
  /** Shows a panel that a field opens. */
  onPrompt?: RichTextFieldProps['onPrompt']
}

/** One field of an item's properties. */
export function PropertyField(props: PropertyFieldProps): ReactNode {
  const { field, values, error, onChange, onBlur, onUpload, onPrompt } = props
  // Texts that aren't replaced keep their usual wording. Tags, standards, classes and the cover
  // read `lang` themselves, so `texts` doesn't change them.
  const texts = { ...lang.drive.details.form, ...props.texts }
  // The value is `unknown`, so nothing checks here that it suits the field. Each control has to
  // hand back the kind it was given, such as a list of ids for `gradeLevels`.
  const change = (value: unknown) => onChange({ [field]: value })
  // What is in `more` comes last and so can replace the props set here.
  const text = (label: string, more: Partial<Parameters<typeof TextField>[0]>) => (
    <TextField
      name={field}
      label={label}
      value={String(values[field])}
      error={error}
      onChange={change}
      onBlur={onBlur}
      {...more}
    />
  )
  // The tag input is left out of the names because its value has to be made a text first, which
  // `TagsField` does.
  const picker = (name: Exclude<keyof typeof olderPickers, 'ov-tag-input'>, label: string, placeholder?: string) => {
    const Picker = olderPickers[name]
    return (
      <Field label={label} error={error}>
        {(control) => <Picker {...control} placeholder={placeholder} value={values[field]} onChange={change} />}
      </Field>
    )
  }
  // Has a case for each `FieldName`. A new one without a case would show nothing.
  switch (field) {
    case 'name':
      return text(texts.nameLbl, { maxLength: 255, required: true })
    case 'url':
      return text(texts.urlLbl, { maxLength: 4000, required: true, inputMode: 'url' })
    case 'hasAuthenticatedContent':
      return (
        <Tick checked={values.hasAuthenticatedContent} onChange={change}>
          {texts.tokenLbl}
        </Tick>
      )
    case 'description':
      return text(texts.descriptionLbl, { maxLength: 20_000, isMultiline: true })
    case 'notes':
      return <RichField editor="learnerNotes" label={texts.notesLbl} rows={4} value={values.notes} onChange={change} />
    case 'noteContent':
      return (
        <RichField
          editor="notebookBuilder"
          label={texts.noteContentLbl}
          rows={12}
          value={values.noteContent}
          onChange={change}
          onPrompt={onPrompt}
        />
      )
    case 'duration':
      // The value stays a text while it is edited; `toSentValue` makes the number.
      return text(texts.durationLbl, { type: 'number', min: 0 })
    case 'subject':
      return picker('ov-subject-combobox', texts.subjectLbl, texts.subjectPlaceholder)
    case 'gradeLevels':
      return picker('ov-grade-level-multiselect', texts.gradeLbl, texts.gradeLevelPlaceholder)
    case 'language':
      return picker('ov-language-combobox', texts.languageLbl, texts.languagePlaceholder)
    case 'regions':
      return picker('ov-region-multiselect', texts.regionLbl, texts.regionPlaceholder)
    case 'assignmentType':
      return picker('ov-assignment-type-combobox', texts.assignmentTypeLbl, lang.drive.advancedSearch.typePlaceholder)
    case 'tags':
      return <TagsField value={values.tags} onChange={change} />
    case 'learningStandardItems':
      return <StandardsField value={values.learningStandardItems} onChange={change} />
    case 'sections':
      return <ClassesField value={values.sections} onChange={change} />
    case 'thumbnailResource':
      return <CoverField value={values.thumbnailResource} onChange={change} onUpload={onUpload} />
  }
}

interface ValueProps<Value> {
  value: Value
  onChange: (value: Value) => unknown
}

/**
 * Tags are one text with commas between them, in and out. `String` also joins a list that way:
 * `['a', 'b']` gives `a,b`.
 */
export function TagsField({ value, onChange }: ValueProps<string>) {
  const { tagsLbl, tagsPlaceholder } = lang.drive.details.form
  const TagInput = olderPickers['ov-tag-input']
  return (
    <Field label={tagsLbl}>
      {(control) => (
        <TagInput
          {...control}
          placeholder={tagsPlaceholder}
          value={value}
          onChange={(tags) => onChange(String(tags))}
        />
      )}
    </Field>
  )
}

export function StandardsField(props: ValueProps<Standard[]>) {
  return (
    <Field label={lang.drive.details.form.standardsLbl}>
      {(control) => <StandardsPicker {...control} {...props} />}
    </Field>
  )
}

/**
 * The editor's props are imported above as a type only, which leaves no import at run time. The
 * editor itself is fetched when this is called.
 */
const loadRichTextField = () => import('#ui-kit/rich-text/html-editor/RichTextField.tsx')

type RichFieldProps = ValueProps<string> & Pick<RichTextFieldProps, 'editor' | 'rows' | 'onPrompt'> & { label: string }

/**
 * Fits the editor to the form: its change event becomes plain markup, and the other props go
 * through as they are.
 */
function RichField({ label, onChange, ...field }: RichFieldProps) {
  const props: RichTextFieldProps = {
    ...field,
    'aria-label': label,
    // `field` is spread before this, and `onChange` was taken out of it, so the editor gets only
    // this handler, and the parent a text instead of an event.
    onChange: (event) => onChange(event.getData()),
  }
  // The props that `Field` offers its control aren't used here, which is why the editor gets the
  // label as `aria-label`.
  return <Field label={label}>{() => <Bundle load={loadRichTextField} props={props} />}</Field>
}

function ClassesField(props: ValueProps<string[]>) {
  const { classesLbl, classesPlaceholder: placeholder } = lang.drive.details.form
  return (
    <Field label={classesLbl}>
      {(control) => <Bundle load={driveParts.classesSelect} props={{ ...control, ...props, placeholder }} />}
    </Field>
  )
}

/** The id of an uploaded picture. */
function CoverField({ value, onChange, onUpload }: ValueProps<string> & Pick<PropertyFieldProps, 'onUpload'>) {
  const texts = lang.drive.details.form
  // Undefined when nothing is under way and the last upload didn't fail.
  const [state, setState] = useState<'busy' | 'failed'>()
  // Never rejects: a failure resolves to false, so whoever waits for `onUpload`'s promise needs no
  // catch. The cover before stays then, as `onChange` isn't called.
  const upload = async (file: File) => {
    const form = new FormData()
    form.append('file', file)
    // Also takes away the error of an earlier try, and disables the button so that no second
    // upload starts beside this one.
    setState('busy')
    try {
      const { data } = await FetchClient.upload<{ id: string }>('drive/uploadCover', form)
      onChange(data?.id ?? '')
      setState(undefined)
      return true
    } catch {
      setState('failed')
      return false
    }
  }
  return (
    <Field
      label={texts.coverLbl}
      error={state === 'failed' ? stringFormat(texts.coverError, LARGEST_UPLOAD / MB) : undefined}
    >
      {({ id }) => (
        <div className="ov-cover-field" aria-busy={state === 'busy'}>
          {value && <img className="ov-thumb" src={Environment.url + thumbnailPath(value)} alt="" />}
          <FileButton
            text={value ? texts.updateCoverImageLbl : texts.addCoverImageLbl}
            formLabel={id}
            inputProps={{ id }}
            disabled={state === 'busy'}
            onFileSelected={([file]) => {
              // No file may have been chosen; then nothing is uploaded or announced.
              const coming = file && upload(file)
              // Handed over while the upload still runs, so that the parent can wait for the
              // cover's id, for instance before it saves.
              if (coming) onUpload?.(coming)
            }}
          />
          {value && <Button buttonType={3} text={texts.removeCoverImageLbl} action={() => onChange('')} />}
        </div>
      )}
    </Field>
  )
}
