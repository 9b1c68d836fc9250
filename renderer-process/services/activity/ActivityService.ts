import { BUILDER_ROUTES } from '../../constants/BUILDER_ROUTES.ts'
import { host } from '../../host.ts'
import { answerBuilderCommands, getCurrentEntityDetails, settleChanges } from '../../utils/builderPage.ts'
import { openEntity } from '../openEntity.ts'

/** An activity as its builder hands it over, with the working copy that it belongs to. */
export interface ActivityDocument {
  activityContainerFolder?: string
  name?: string
  [member: string]: unknown
}

/** Keeps the activity that this page edits in its working copy, and saves it into a file. */
class ActivityService {
  private currentActivity: ActivityDocument | undefined
  /** The current activity as it was handed over or saved last. */
  private savedText: string | undefined

  constructor() {
    answerBuilderCommands(BUILDER_ROUTES.ACTIVITY_BUILDER_ROUTE, { exit: () => this.exitWithDirtyCheck() })
  }

  /** From its own file, or from a lesson into which it was inserted. */
  async getActivityById(id: string, lessonContainerFolder?: string): Promise<{ activity: object; filename: string }> {
    if (lessonContainerFolder) {
      const activity = await openEntity.readActivityOfLesson(lessonContainerFolder, id)
      return { activity, filename: '' }
    }
    const [{ document }, state] = await Promise.all([
      openEntity.readDocument('activity', id),
      openEntity.getState('activity', id),
    ])
    return { activity: document, filename: withoutEnding(state?.fileName ?? '') }
  }

  setCurrentActivity(activity: ActivityDocument): void {
    if (!this.currentActivity) this.savedText = JSON.stringify(activity)
    this.currentActivity = activity
  }

  async saveBuilder(
    { activityContainerFolder, ...activity }: ActivityDocument,
    saveAs = false,
  ): Promise<{ status: 'SUCCESS'; filename: string }> {
    const containerFolder = String(activityContainerFolder)
    const { name } = await openEntity.chooseTarget('activity', containerFolder, { name: activity.name, saveAs })
    const text = JSON.stringify(this.currentActivity)
    // Without a name it would open as a new one, which loses what is in it.
    const document = { ...activity, name }
    await openEntity.save('activity', containerFolder, document, document)
    this.savedText = text
    return { status: 'SUCCESS', filename: name }
  }

  /** Leaves the builder for good, after the question for unsaved changes. */
  async exitBuilder(activity?: ActivityDocument): Promise<void> {
    await this.exitWithDirtyCheck(activity)
    host.send('web-app-close', { type: 'builder' })
  }

  /** Lets go of the activity and removes its working copy. Rejects with the reason when the teacher stays. */
  async exitWithDirtyCheck(activity = this.currentActivity): Promise<void> {
    const containerFolder = activity?.activityContainerFolder ?? getCurrentEntityDetails()?.entityId
    const state = containerFolder && (await openEntity.getState('activity', containerFolder))
    if (!containerFolder || !state) return
    // What an earlier session left behind stays for the next one, if this page has not even loaded it.
    if (!this.currentActivity && state.dirty) return
    if (activity && (state.dirty || JSON.stringify(this.currentActivity) !== this.savedText)) {
      const document = { ...activity, activityContainerFolder: containerFolder }
      await settleChanges(state.fileName !== '', (saveAs) => this.saveBuilder(document, saveAs))
    }
    await openEntity.clearExtractedEntity('activity', containerFolder)
  }
}

export const activityService = new ActivityService()

function withoutEnding(fileName: string): string {
  return fileName.replace(/\.ova$/i, '')
}
