/*
 * Keeps the builder's activity on the school's server, and what is typed since the last save in a
 * draft. follow renews the draft at each change, load prefers it to the stored activity, and a
 * successful save or forget ends it.
 */
import { lang } from '#foundation/locale/lang.ts'
import { outliveDeletion } from '#foundation/rest/outliveDeletion.ts'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { LearningActivityCodec as Codec } from '../../document/LearningActivityCodec.ts'
import type { ActivityForm, ActivityHome, LoadedActivity } from './ActivityHome.ts'
import { untilDone } from './untilDone.ts'

const drafts = new TabDrafts<ActivityForm>('activity')

export class SchoolHome implements ActivityHome {
  /** Where a new activity goes. */
  private folderId?: string
  private readonly draft = drafts.forForm()

  async load([id = 'directory', folderId]: string[]): Promise<LoadedActivity> {
    this.folderId = folderId
    const isNew = id === 'directory'
    const stored: ActivityForm = isNew ? { version: 1 } : Codec.convertToBuilder(await Codec.fetchActivity(id))
    const { name, type } = stored
    const draft = stored.deleted ? undefined : drafts.get(this.keyOf(stored))
    // end takes no key, so a draft that was found is first kept through this home's own handle.
    if (draft) this.follow(draft)
    const entity = { ...stored, name: name || lang.activity.builder.untitledActivity, type: type || 'MATCHING' }
    return draft ? { entity: draft, isModified: true } : { entity, isNew }
  }

  follow(entity: ActivityForm): void {
    this.draft.keep(this.keyOf(entity), entity)
  }

  forget(): void {
    this.draft.end()
  }

  async save(entity: ActivityForm): Promise<ActivityForm> {
    const send = () =>
      outliveDeletion(entity.id, () => Codec.saveActivity(Codec.convertFromBuilder(entity), this.folderId))
    const { id, createdOn, lastUpdatedOn, objectType, categoryObjectId } = await untilDone(
      send,
      lang.activity.builder.saveError,
    )
    // Reached only when the save has succeeded; after a failure the draft remains.
    this.forget()
    return { id, createdOn, lastUpdatedOn, objectType, categoryObjectId }
  }

  /**
   * For user 7, a new activity in folder f2 gets "7 directory/f2" and a stored one "7 a1", so
   * users and folders don't share drafts.
   */
  private keyOf({ id = `directory/${this.folderId}` }: ActivityForm): string {
    return `${PageUser.id} ${id}`
  }
}
