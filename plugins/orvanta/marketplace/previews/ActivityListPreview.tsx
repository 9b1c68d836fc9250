import { ACTIVITY_CONSTANTS } from '#activities/ACTIVITY_CONSTANTS.ts'
import { getMarketplaceActivityBackgroundUrl } from '#activities/document/getMarketplaceActivityBackgroundUrl.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import type { ListPreviewProps } from './ListPreviewProps.ts'
import { toBackground } from './Picture.tsx'

const ICONS: Record<string, string> = {
  MATCHING: 'matching',
  SEQUENCING: 'sequence',
  CROSSWORD: 'crossword',
  FLASH_CARD: 'flashcard',
  WORD_SEARCH: 'wordsearch',
  PELMANISM: 'pelmanism',
  TIMELINE: 'timeline',
  LABELLED_DIAGRAM: 'label',
  VENN_DIAGRAM: 'venn',
  CATEGORIZE: 'categorize',
}

/** A learning activity by the picture that its author chose, else by its background and the icon of its game. */
export function ActivityListPreview({ itemData }: ListPreviewProps) {
  const { thumbnailResourceUrl, learningActivityType, learningActivityTheme, learningActivityMetadata } = itemData
  const icon = !thumbnailResourceUrl && learningActivityType && ICONS[learningActivityType]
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
      {icon && <img className="icon" src={`${ACTIVITY_CONSTANTS.ICONS_LOCATION}/${icon}.png`} alt="" />}
      <div className="activity-background" style={{ backgroundImage: toBackground(background) }} />
    </div>
  )
}
