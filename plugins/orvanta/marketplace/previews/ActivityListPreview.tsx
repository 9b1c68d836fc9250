/*
 * Draws an activity's thumbnail as a background picture, with the game's icon on top when the
 * author chose no picture. The same test of `thumbnailResourceUrl` decides both, so a chosen
 * picture never gets an icon over it.
 */
import { getGameIconUrl } from '#activities/document/gameTypes.ts'
import { getMarketplaceActivityBackgroundUrl } from '#activities/document/pictureAddresses.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import type { ListPreviewProps } from './ListPreviewProps.ts'
import { toBackground } from './Picture.tsx'

/** A learning activity by the picture that its author chose, else by its background and the icon of its game. */
export function ActivityListPreview({ itemData }: ListPreviewProps) {
  const { thumbnailResourceUrl, learningActivityType, learningActivityTheme, learningActivityMetadata } = itemData
  // Stays falsy with a chosen picture or without an activity type, and then no image element is
  // drawn.
  const icon = !thumbnailResourceUrl && learningActivityType && getGameIconUrl(learningActivityType)
  // An empty chosen address also leads to the theme's background. Metadata that comes as a string
  // is left out.
  const background =
    thumbnailResourceUrl ||
    getMarketplaceActivityBackgroundUrl(
      learningActivityTheme,
      typeof learningActivityMetadata === 'object' ? learningActivityMetadata : undefined,
      itemData.learningActivityBackgroundResourceId,
      AppConfig.getMarketplaceUrl(),
    )
  return (
    <div className="list-preview activity-list-preview">
      {icon && <img className="icon" src={icon} alt="" />}
      <div className="activity-background" style={{ backgroundImage: toBackground(background) }} />
    </div>
  )
}
