import './forms.css'
import { type ReactNode, useEffect, useEffectEvent, useMemo } from 'react'
import { countPlayedRows } from '../../document/checkRows.ts'
import type { ActivityProblem, BuilderBlob, DatasetCell } from '../../document/LearningActivity.ts'
import type { BuilderAction } from '../BUILDER_ACTION.ts'
import { ActivityThemePicker } from '../fields/ActivityThemePicker.tsx'
import { ModeField } from '../fields/ModeField.tsx'
import { NumberOfItemsField } from '../fields/NumberOfItemsField.tsx'
import type { DatasetConfig, RowMove, TemplateModeConfig } from './DatasetConfig.ts'
import { DatasetGrid } from './DatasetGrid.tsx'
import { countRows, findForm, mostItemsOf } from './FORMS.ts'
import { usePictureRequest } from './usePictureRequest.ts'

/** What the designer gives the form of every game. */
export interface FormProps {
  type: string
  blob: BuilderBlob
  currentAction?: BuilderAction
  /** From the game's check, once a preview was refused. */
  problems: ActivityProblem[]
  /** The changes are laid over the blob. One that the teacher hasn't made is no modification. */
  onChange: (changes: BuilderBlob, isModified?: boolean) => void
  onRequestImage: (onPicked: (id: string) => void) => void
  onRequestActivityImage: (onPicked: (id: string) => void) => void
}

export interface TemplateFormProps extends FormProps {
  /** Describes the table. Pass the same function every time. A form that draws its own tables has none. */
  getConfig?: (mode?: string) => DatasetConfig
  modes?: TemplateModeConfig
  /** What else changes with the rows. */
  followRows?: (rows: DatasetCell[][], move?: RowMove) => BuilderBlob
  leastRows?: number
  /** They stand above the table. */
  children?: ReactNode
}

const BACKGROUND_KEYS = { IMAGE: 'customBackground', ACTIVITY_LIBRARY: 'libraryBackground' }

/** The form of a game: its modes, its table, how many rows are played, and its look. */
export function TemplateForm({ getConfig, modes, followRows, leastRows, children, ...form }: TemplateFormProps) {
  const { type, blob, currentAction, problems, onChange } = form
  const mode = modes && (modes.data.find(({ value }) => value === blob[modes.name]) ?? modes.data[0])?.value
  const config = useMemo(() => getConfig?.(mode), [getConfig, mode])
  const requestPicture = usePictureRequest(form)

  const settle = useEffectEvent(() => {
    const { randomizeItems = blob.randomizeItems } = findForm(type) ?? {}
    if (blob.randomizeItems !== randomizeItems) onChange({ randomizeItems }, blob.randomizeItems !== undefined)
    // The rows of another game may be more than this one plays.
    const most = mostItemsOf(type, blob)
    const played = countPlayedRows({ ...blob, randomizeItems }, countRows(type, blob))
    if (randomizeItems !== false && played > most) onChange({ numberOfItemsToUse: most }, false)
    if (modes && blob[modes.name] !== mode) onChange({ [modes.name]: mode }, false)
  })
  useEffect(() => settle(), [])

  return (
    <div className="ov-template-form">
      <section className="ov-template-form__content">
        {modes && <ModeField {...modes} value={mode} onChange={(value) => onChange({ [modes.name]: value })} />}
        {children}
        {config && (
          <DatasetGrid
            {...{ config, problems, leastRows }}
            value={blob.content}
            onChange={(content, move) => onChange({ content, ...followRows?.(content, move) })}
            onRequest={(kind, suffix) => requestPicture(kind, `content${suffix}`)}
          />
        )}
        {blob.randomizeItems !== false && (
          <NumberOfItemsField
            initialValue={blob.numberOfItemsToUse}
            max={mostItemsOf(type, blob)}
            onChange={(numberOfItemsToUse) => onChange({ numberOfItemsToUse })}
          />
        )}
      </section>
      <ActivityThemePicker
        theme={blob.theme ?? 'BLUE'}
        mode={blob.themeMode ?? 'THEME'}
        customBackground={blob.customBackground}
        libraryBackground={blob.libraryBackground}
        pickingImage={currentAction === 'IMAGE'}
        onThemeChange={(theme) => onChange({ theme })}
        onModeChange={(themeMode) => onChange({ themeMode })}
        onRequest={(kind) => requestPicture(kind, BACKGROUND_KEYS[kind])}
      />
    </div>
  )
}
