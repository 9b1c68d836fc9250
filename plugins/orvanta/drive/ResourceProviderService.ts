import { RestClient } from '#foundation/rest/RestClient.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'

/** A group of places that hold resources. The first group has the user's own drive as its first one. */
export interface DriveMenuEntry {
  orvantaDrives?: { id: string; sourceType?: string }[]
}

/** The places from which a user's resources come. */
export const ResourceProviderService = {
  getDriveMenu(
    external = true,
    parentCategoryId?: string,
    includeSharedCategories = false,
  ): Promise<RestEnvelope<DriveMenuEntry[]>> {
    const data = JSON.stringify({ external, parentCategoryId, includeSharedCategories })
    return RestClient.handle<DriveMenuEntry[]>({ url: '/drive/menu', data }, true)
  },
}
