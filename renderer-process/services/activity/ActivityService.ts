import { convertFromBuilder } from '#activities/document/builderForm.ts'
import type {
  LearningActivityBuilderForm,
  LearningActivityDocument,
  LearningActivityRecord,
} from '#activities/document/LearningActivity.ts'
import { encodeToDB } from '#activities/document/records.ts'
import type { LocalResource } from '#common/entities/restoreLesson.ts'
import { logService } from '#common/LogService.ts'
import { USER_CANCELLED } from '#common/shell/BUILDER_COMMANDS.ts'
import { BUILDER_ROUTES } from '#common/shell/BUILDER_ROUTES.ts'
import { i18n } from '#common/shell/i18n.ts'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { oneRun } from '#foundation/events/oneRun.ts'
import type { ReadEntity } from '#main-process/services/entities/workingCopies.ts'
import { EVENT_TYPES } from '../../constants/EVENT_TYPES.ts'
import { host } from '../../host.ts'
import { answerBuilderCommands, getCurrentEntityDetails, settleChanges } from '../../utils/builderPage.ts'
import { analyticsService } from '../analyticsService.ts'
import { createUnaskedWriter } from '../createUnaskedWriter.ts'
import { showSaveError } from '../lesson/lessonDialogs.ts'
import { openEntity } from '../openEntity.ts'
import { tenantService } from '../tenantService.ts'
import { uploadEntity } from '../uploadEntity.ts'

/** An activity as its builder hands it over, with the working copy that it belongs to. */
type InFolder<Activity> = Activity & { activityContainerFolder?: string }

interface FoundActivity {
  activity: object
  filename: string
  /** Its working copy is newer than its file. */
  isDirty?: boolean
}

interface Saved {
  status: 'SUCCESS'
  filename: string
}

const RETRY_PAUSE = 1000

/** Keeps the activity that this page edits in its working copy, and saves it into a file. */
class ActivityService {
  private currentActivity: InFolder<LearningActivityBuilderForm> | undefined
  /** The working copy lacks the last change. */
  private isBehind = false
  private readonly writeOnce = oneRun(() => this.writeChanges())
  /** A second Ctrl+S must not open a second dialog. */
  private readonly saveOnce = oneRun((activity: InFolder<LearningActivityRecord>, saveAs: boolean) =>
    this.saveIntoFile(activity, saveAs).catch(tellOfFailure),
  )
  private readonly writeUnasked = createUnaskedWriter('activity')
  /** By id, of all working copies that this page has read. */
  private readonly pictures = new Map<string, LocalResource>()

  constructor() {
    answerBuilderCommands(BUILDER_ROUTES.ACTIVITY_BUILDER_ROUTE, { exit: () => this.exitWithDirtyCheck() })
  }

  /** From its own file, or from a lesson into which it was inserted. */
  async getActivityById(id: string, lessonContainerFolder?: string): Promise<FoundActivity> {
    if (lessonContainerFolder) {
      return { activity: this.note(await openEntity.readActivityOfLesson(lessonContainerFolder, id)), filename: '' }
    }
    await this.writeOnce.running
    const [read, state] = await Promise.all([
      openEntity.readDocument('activity', id),
      openEntity.getState('activity', id),
    ])
    this.currentActivity = undefined
    return { activity: this.note(read), filename: withoutEnding(state?.fileName ?? ''), isDirty: state?.dirty }
  }

  /** The first is the activity as it was loaded. Each later one is a change, which a crash must not lose. */
  setCurrentActivity(activity: InFolder<LearningActivityBuilderForm>): void {
    this.isBehind = this.currentActivity !== undefined
    this.currentActivity = activity
    void this.writeNow()
  }

  async writeNow(): Promise<void> {
    await (this.isBehind ? this.writeOnce() : this.writeOnce.running)
  }

  /** A failure has been shown when it rejects. */
  saveBuilder(activity: InFolder<LearningActivityRecord>, saveAs = false): Promise<Saved> {
    return this.saveOnce(activity, saveAs)
  }

  private async saveIntoFile(
    { activityContainerFolder, ...record }: InFolder<LearningActivityRecord>,
    saveAs: boolean,
  ): Promise<Saved> {
    const containerFolder = String(activityContainerFolder)
    const saved = this.currentActivity
    const { name } = await openEntity.chooseTarget('activity', containerFolder, { name: record.name, saveAs })
    await this.writeOnce.running
    // Without a name it would open as a new one, which loses what is in it.
    const document = { ...record, name }
    await openEntity.save('activity', containerFolder, document)
    if (this.currentActivity && this.currentActivity !== saved) this.setCurrentActivity(this.currentActivity)
    else this.isBehind = false
    return { status: 'SUCCESS', filename: name }
  }

  /** Sends its file, as that was last saved. The school gives it an id of its own. */
  async uploadActivity({ activityContainerFolder }: InFolder<object>): Promise<void> {
    await uploadEntity('activity', String(activityContainerFolder))
  }

  /** The id of the picture that the teacher chooses; nothing when none is chosen. */
  async handleLocalInsert(containerFolder: string): Promise<string | undefined> {
    const picture = await openEntity.attachPicture('activity', containerFolder)
    if (picture) this.pictures.set(picture.id, { url: picture.url, thumbnail: picture.url })
    return picture?.id
  }

  imageUrlFromObjectId(id: string): string {
    return this.pictures.get(id)?.url ?? schoolAddress(id)
  }

  thumbUrlFromObjectId(id: string): string {
    return this.pictures.get(id)?.thumbnail ?? `${schoolAddress(id)}&resourceFileType=THUMBNAIL`
  }

  recordPlay(): void {
    analyticsService.capture(EVENT_TYPES.PLAY_ACTIVITY)
  }

  /** Leaves the builder for good, after the question for unsaved changes. */
  async exitBuilder(document?: InFolder<LearningActivityDocument>): Promise<void> {
    await this.exitWithDirtyCheck(document)
    host.send('web-app-close', { type: 'builder' })
  }

  /** Lets go of the activity and removes its working copy. Rejects with the reason when the teacher stays. */
  async exitWithDirtyCheck(given?: InFolder<LearningActivityDocument>): Promise<void> {
    await this.saveOnce.running?.catch(() => {})
    const current = this.currentActivity
    const containerFolder = (given ?? current)?.activityContainerFolder ?? getCurrentEntityDetails()?.entityId
    await this.writeOnce.running
    const state = containerFolder && (await openEntity.getState('activity', containerFolder))
    if (!containerFolder || !state) return
    if (state.dirty || this.isBehind) {
      // What an earlier session left behind stays for the next one, if this page has not even loaded it.
      if (!current) return
      const record = { ...encodeToDB(given ?? convertFromBuilder(current)), activityContainerFolder: containerFolder }
      await settleChanges(state.fileName !== '', (saveAs) => this.saveBuilder(record, saveAs))
    }
    this.isBehind = false
    await openEntity.clearExtractedEntity('activity', containerFolder)
  }

  /** Keystrokes may come faster than the disk follows: only the newest state is written next. */
  private async writeChanges(): Promise<void> {
    const isWritten = await this.writeUnasked(async () => {
      while (this.isBehind && this.currentActivity) {
        const activity = this.currentActivity
        const record = encodeToDB(convertFromBuilder(activity))
        await openEntity.write('activity', String(activity.activityContainerFolder), { ...record })
        this.isBehind = this.currentActivity !== activity
      }
    })
    if (!isWritten) setTimeout(() => void this.writeNow(), RETRY_PAUSE)
  }

  private note({ document, resources }: ReadEntity): object {
    for (const [id, files] of resources) this.pictures.set(id, files)
    return document
  }
}

export const activityService = new ActivityService()

function withoutEnding(fileName: string): string {
  return fileName.replace(/\.ova$/i, '')
}

function schoolAddress(id: string): string {
  return tenantService.tenant.replace(/\/+$/, '') + downloadPath(encodeURIComponent(id))
}

async function tellOfFailure(error: unknown): Promise<never> {
  if (Object(error).errorCode !== USER_CANCELLED) {
    logService.error('ActivityService -> saveBuilder', error)
    await showSaveError(error, { title: i18n.components.panels.Apps.activitySaveErrorTitle })
  }
  throw { errorCode: USER_CANCELLED }
}
