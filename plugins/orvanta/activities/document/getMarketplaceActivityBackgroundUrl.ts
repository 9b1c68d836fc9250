import { ACTIVITY_CONSTANTS } from '../ACTIVITY_CONSTANTS.ts'

/** The background of an activity of which only the stored fields are known: the author's own picture, or the theme's. */
export function getMarketplaceActivityBackgroundUrl(
  _theme?: string,
  metadata?: { themeMode?: string },
  backgroundResourceId?: string,
  prefix = '',
): string {
  if (metadata?.themeMode === 'CUSTOM' && backgroundResourceId) {
    const query = `resourceId=${backgroundResourceId}&resourceFileType=THUMBNAIL`
    return `${prefix}/fundara/resource/downloadResourceFile?${query}`
  }
  return `${ACTIVITY_CONSTANTS.THEMES_LOCATION}/blue.svg`
}
