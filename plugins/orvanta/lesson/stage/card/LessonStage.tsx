/*
 * Connects CardStage to the lesson stores. As an observer it draws again when the active card, the
 * lesson or the selected components it reads there change, so callers pass in none of these.
 */
import { observer } from 'mobx-react-lite'
import type { Ref } from 'react'
import { LessonActiveCardStore, LessonEditStore } from '../../commands/lessonToolStores.ts'
import { CardStage, type CardStageProps } from './CardStage.tsx'
import { CARD_VIEW_MODE } from './modes.ts'
import { ToolCardContainer } from './ToolCardContainer.tsx'

export interface LessonStageProps extends Omit<CardStageProps, 'cards' | 'lesson' | 'selectedCard'> {
  isInPresenterPreviewMode?: boolean
  onNotesToggle?: () => unknown
  ref?: Ref<CardStage>
}

/** The stage of the pages that keep their lesson in the lesson stores: the active card under the active tool. */
export const LessonStage = observer(function LessonStage(props: LessonStageProps) {
  // What is left in rest is spread before the store values, so those win over a caller's props;
  // syncCardBackground stands earlier and can be overridden. Presenter mode is drawn with
  // PRESENTER_ALT, other modes with themselves.
  const { mode = CARD_VIEW_MODE.PRESENTER, isInPresenterPreviewMode, onNotesToggle, ...rest } = props
  const { card } = LessonActiveCardStore
  return (
    <CardStage
      syncCardBackground
      {...rest}
      mode={mode}
      rendererMode={mode === CARD_VIEW_MODE.PRESENTER ? CARD_VIEW_MODE.PRESENTER_ALT : mode}
      CardContainer={ToolCardContainer}
      lesson={LessonEditStore.lesson}
      cards={[card]}
      selectedCard={card}
      selectedComponents={LessonEditStore.currentComponents}
      isPreviewMode={isInPresenterPreviewMode}
      onNotesDidClick={() => onNotesToggle?.()}
    />
  )
})
