import { OBJECT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { activityServices } from '../activityServices.ts'
import { presenterRoute } from '../presenterRoute.ts'

/** An entry of the drive or of the marketplace. */
export interface DeliveredItem {
  id?: string
  objectId?: string
  objectType?: string
}

export const SessionStoreService = {
  /**
   * Gives the page on which an item is presented to a class. That page sees whether it can present the item in place,
   * so that one from the marketplace takes the same way.
   */
  async deliver(item: DeliveredItem, sectionId?: string, _fromMarketplace = false): Promise<{ route: string }> {
    const page = item.objectType === OBJECT_TYPES.ASSESSMENT ? 'ASSESSMENT' : 'LESSON'
    return { route: presenterRoute(page, item.objectId ?? item.id ?? '', sectionId) }
  },

  async stopAssessment(assessmentToken: string): Promise<void> {
    await (await activityServices.deliveries()).stopAssessment(assessmentToken)
  },
}

const FROM = { MYRESOURCES: 'deliver-myresources', MARKETPLACE: 'deliver-marketplace' } as const

/** How pages outside the session hand it an item. @public */
export const ResourceDelivery = {
  FROM,
  deliver: (item: DeliveredItem, classId?: string, from?: string) =>
    SessionStoreService.deliver(item, classId, from === FROM.MARKETPLACE),
}
