/*
 * Gathers the conversions between an activity's three forms into one object and adds loading and
 * saving. Whatever comes from the server or from an offline lesson passes through `decodeFromDB`,
 * so callers get the played form and never a raw record. Picture ids stay ids unless the caller
 * asks for addresses.
 */
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { convertFromBuilder, convertToBuilder } from './builderForm.ts'
import type { LearningActivityDocument, LearningActivityRecord } from './LearningActivity.ts'
import * as pictureAddresses from './pictureAddresses.ts'
import { decodeFromDB, decodeFromDBInitial, encodeToDB, updateDataToVersion1 } from './records.ts'

/** Turns an activity from one of its three forms into another, and stores and fetches it. */
export const LearningActivityCodec = {
  encodeToDB,
  decodeFromDB,
  decodeFromDBInitial,
  updateDataToVersion1,
  convertToBuilder,
  convertFromBuilder,
  ...pictureAddresses,

  decodeFromDBWithImageUrls(record?: LearningActivityRecord | null, base?: string): LearningActivityDocument {
    return pictureAddresses.addImageUrls(decodeFromDB(record), base)
  },

  async saveActivity(document: LearningActivityDocument, folderId?: string): Promise<LearningActivityDocument> {
    const { lastUpdatedOn } = document
    // `lastUpdatedOn` is set after the spread, so the document's own value is the one sent. An
    // empty folder id becomes undefined, which JSON leaves out.
    const record = { ...encodeToDB(document), lastUpdatedOn, parentCategoryObjectId: folderId || undefined }
    const data = JSON.stringify(record)
    return decodeFromDB(await RestClient.post<LearningActivityRecord>({ url: '/learningActivity', data }))
  },

  /** `lessonFolder` is the working copy of the offline lesson in which the activity lies. */
  async fetchActivity(id: string, base = '', lessonFolder?: string): Promise<LearningActivityDocument> {
    if (lessonFolder && DesktopBridge.isDesktopApp()) {
      const found = await DesktopBridge.activityService?.getActivityById(id, lessonFolder)
      return decodeFromDB((found as { activity: LearningActivityRecord }).activity)
    }
    // The time makes each address a new one, so that no cached answer hides a later save.
    const url = `${base}/fundara/learningActivity/${encodeURIComponent(id)}?ts=${Date.now()}`
    return decodeFromDB(await RestClient.get<LearningActivityRecord>({ url }))
  },
}
