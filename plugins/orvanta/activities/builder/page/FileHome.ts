/*
 * Keeps the builder's activity in a file by way of the desktop shell's activity service. load has
 * to come first, because it notes the container folder that accompanies what the other methods
 * send. The shell is then told of each change through follow, while save and upload send the
 * encoded record.
 */
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { LearningActivityRecord } from '../../document/LearningActivity.ts'
import { LearningActivityCodec as Codec } from '../../document/LearningActivityCodec.ts'
import type { ActivityForm, ActivityHome, LoadedActivity } from './ActivityHome.ts'
import { untilDone } from './untilDone.ts'

/** A quicker upload would only flicker. */
const SHORTEST_UPLOAD = 1500

/** The shell opens this page, and always with its services. */
const shell = () => DesktopBridge.activityService!

export class FileHome implements ActivityHome {
  private containerFolder = ''

  async load([containerFolder = '']: string[]): Promise<LoadedActivity> {
    // Set before follow is called below, which already sends it along.
    this.containerFolder = containerFolder
    const { activity, filename, isDirty } = (await shell().getActivityById(containerFolder)) as {
      activity: LearningActivityRecord
      filename?: string
      isDirty?: boolean
    }
    // A missing name marks an activity that nobody has set up: it gets a starting form with the
    // shell's id, and isNew makes the page open the choice of types.
    const entity: ActivityForm = activity.name
      ? Codec.convertToBuilder(Codec.decodeFromDB(activity))
      : {
          id: activity.id,
          version: 1,
          name: lang.activity.builder.untitledActivity,
          type: 'MATCHING',
          blob: { theme: 'BLUE' },
        }
    this.follow(entity)
    return { entity, isModified: isDirty, isInFile: Boolean(filename), isNew: !activity.name }
  }

  follow(entity: ActivityForm): void {
    shell().setCurrentActivity(this.inFolder(entity))
  }

  async save(entity: ActivityForm, saveAs: boolean): Promise<ActivityForm> {
    try {
      const answer = await shell().saveBuilder(this.toRecord(entity), saveAs)
      // Object() turns a null answer into {}, so the status is undefined and the answer is thrown
      // like any other that isn't a success.
      const { status, filename } = Object(answer)
      if (status !== 'SUCCESS') throw answer
      return { name: filename }
    } catch (error) {
      // A cancelled dialog is no error to report, yet it is thrown on as well, so that the page
      // doesn't take the activity for saved.
      if (Object(error).errorCode !== 'USER_CANCELLED') {
        ErrorLog.error('FileHome -> save', error)
        showNotice({ type: 'error', text: lang.activity.builder.saveError.fileMsg, timeout: 0 })
      }
      throw error
    }
  }

  /** Never fails: the user hears how it has ended. */
  async upload(entity: ActivityForm): Promise<void> {
    const { upload, uploadError } = lang.activity.builder
    const send = async () => {
      if (!DesktopBridge.loginService?.isAuthenticated()) return showNotice({ text: upload.signedOut })
      const shortest = new Promise((resolve) => setTimeout(resolve, SHORTEST_UPLOAD))
      // An upload of 400 ms is held until 1500 ms have passed, one of 3000 ms isn't delayed
      // further, and a failure comes through at once.
      await Promise.all([shell().uploadActivity(this.toRecord(entity)), shortest])
      return showNotice({ type: 'success', text: upload.done })
    }
    await untilDone(send, uploadError).catch(() => undefined)
  }

  /** The id of a picture from this computer; nothing when none was chosen. */
  async insertPicture(): Promise<string | undefined> {
    try {
      return (await shell().handleLocalInsert(this.containerFolder)) as string | undefined
    } catch (error) {
      ErrorLog.error('FileHome -> insertPicture', error)
      showError(lang.activity.builder.designer.pictureFailed)
      return undefined
    }
  }

  /** The shell asks about unsaved changes itself, and rejects when the teacher stays. */
  async exit(entity?: ActivityForm): Promise<void> {
    try {
      await shell().exitBuilder(this.inFolder(entity ? Codec.convertFromBuilder(entity) : {}))
    } catch (reason) {
      // A teacher who stays is no failure; only a reason that is an Error is logged.
      if (reason instanceof Error) ErrorLog.error('FileHome -> exit', reason)
    }
  }

  private toRecord(entity: ActivityForm): object {
    return this.inFolder(Codec.encodeToDB(Codec.convertFromBuilder(entity)))
  }

  private inFolder(activity: object): object {
    return { ...activity, activityContainerFolder: this.containerFolder }
  }
}
