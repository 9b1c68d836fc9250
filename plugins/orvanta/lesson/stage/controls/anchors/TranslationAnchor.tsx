/*
 * Draws an unfilled square anchor whose drag runs `translate`; `props` are spread last, so a
 * caller's value replaces any default here.
 */
import { translate } from '../moves/translate.ts'
import { ANCHOR_COLOR, ANCHOR_TYPES, type AnchorProps, InteractionAnchor } from './InteractionAnchor.tsx'

export function TranslationAnchor(props: AnchorProps) {
  return (
    <InteractionAnchor
      type={ANCHOR_TYPES.SQUARE}
      role="translation-anchor"
      fill="transparent"
      stroke={ANCHOR_COLOR}
      cursor="move"
      onInteractionMove={translate}
      {...props}
    />
  )
}
