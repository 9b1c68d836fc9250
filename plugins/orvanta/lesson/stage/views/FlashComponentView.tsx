import { lang } from '#foundation/locale/lang.ts'
import { MediaPlaceholder } from '#ui-kit/elements/states/MediaPlaceholder.tsx'
import { CardComponentWrapper, cardSizeIfUnsized } from '../card/CardComponentWrapper.tsx'
import type { ViewProps } from '../card/ViewProps.ts'

/** A plug-in movie of an older lesson. No browser plays these any more. */
export function FlashComponentView(view: ViewProps) {
  return (
    <CardComponentWrapper view={view} measured={cardSizeIfUnsized(view)} className="flash-component-overlay">
      <MediaPlaceholder icon="p-icon-puzzle-piece" label={lang.card.stage.pluginMovie} />
    </CardComponentWrapper>
  )
}
