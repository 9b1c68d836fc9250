import type { LearningActivityBuilderForm } from '../../document/LearningActivity.ts'

export type ActivityForm = LearningActivityBuilderForm

export interface LoadedActivity {
  entity: ActivityForm
  /** It holds work that an earlier session didn't save. */
  isModified?: boolean
  isInFile?: boolean
  /** Nobody has chosen its kind yet. */
  isNew?: boolean
}

/** Where the builder's activity is kept: at the school, or in a file of the desktop shell. */
export interface ActivityHome {
  load(params: string[]): Promise<LoadedActivity>
  /** Hears of every change. */
  follow?(entity: ActivityForm): void
  /** The user has given up what isn't saved. */
  forget?(): void
  /** Answers with the fields that saving has given it. When it fails, the user knows already. */
  save(entity: ActivityForm, saveAs: boolean): Promise<ActivityForm>
}
