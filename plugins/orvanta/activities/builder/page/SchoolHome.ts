import { lang } from '#foundation/locale/lang.ts'
import { outliveDeletion } from '#foundation/rest/outliveDeletion.ts'
import { LearningActivityCodec as Codec } from '../../document/LearningActivityCodec.ts'
import type { ActivityForm, ActivityHome, LoadedActivity } from './ActivityHome.ts'
import { untilDone } from './untilDone.ts'

export class SchoolHome implements ActivityHome {
  /** Where a new activity goes. */
  private folderId?: string

  async load([id = 'directory', folderId]: string[]): Promise<LoadedActivity> {
    this.folderId = folderId
    const stored = id === 'directory' ? { version: 1 } : Codec.convertToBuilder(await Codec.fetchActivity(id))
    const { name, type }: ActivityForm = stored
    return { entity: { ...stored, name: name || lang.activity.builder.untitledActivity, type: type || 'MATCHING' } }
  }

  async save(entity: ActivityForm): Promise<ActivityForm> {
    const send = () =>
      outliveDeletion(entity.id, () => Codec.saveActivity(Codec.convertFromBuilder(entity), this.folderId))
    const { id, createdOn, lastUpdatedOn, objectType, categoryObjectId } = await untilDone(
      send,
      lang.activity.builder.saveError,
    )
    return { id, createdOn, lastUpdatedOn, objectType, categoryObjectId }
  }
}
