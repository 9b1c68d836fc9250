import { lang } from '#foundation/locale/lang.ts'
import { CardComponentWrapper, cardSizeIfUnsized } from '../card/CardComponentWrapper.tsx'
import type { ViewProps } from '../card/ViewProps.ts'
import { MediaPlaceholder } from './MediaPlaceholder.tsx'

/** A plug-in movie of an older lesson. No browser plays these any more. */
export function FlashComponentView(view: ViewProps) {
  return (
    <CardComponentWrapper view={view} measured={cardSizeIfUnsized(view)} className="flash-component-overlay">
      <MediaPlaceholder icon="p-icon-puzzle-piece" label={lang.card.stage.pluginMovie} />
    </CardComponentWrapper>
  )
}
