/*
 * Opens a lesson by its id and lets it be edited or presented with only the tools, the stage and a
 * strip of cards. A controller is built for each loaded lesson. Its changes are copied into shared
 * stores and also draw the page anew. Edits take the way back: the parts call the handlers, and
 * these pass the events to the controller.
 */
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import './pages.css'
import { observer } from 'mobx-react-lite'
import { useLayoutEffect, useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { Preloader } from '#foundation/routing/Preloader.tsx'
import { LessonActiveCardStore, LessonEditStore, LessonToolStore } from '../../commands/lessonToolStores.ts'
import { type EditHandlers, sendEdit } from '../../commands/sendEdit.ts'
import { LessonEditingController } from '../../editing/LessonEditingController.ts'
import { isSegmentCard } from '../../model/cardKinds.ts'
import type { Lesson } from '../../model/Lesson.ts'
import { getBuilderLesson } from '../../model/LessonFactory.ts'
import { LessonStage } from '../card/LessonStage.tsx'
import { CARD_VIEW_MODE, type CardMode } from '../card/modes.ts'
import { CardRendererFactory } from '../card/renderers/CardRendererFactory.ts'
import { showInStores } from '../card/showInStores.ts'
import { NotOpened } from './NotOpened.tsx'
import { StageTools } from './StageTools.tsx'

/** A lesson on the bare stage, for trying the stage without the builder around it. A second parameter "present" presents it. */
export default function LessonStagePage({ params: [lessonId = '', manner] }: RouteProps) {
  const { value: lesson, hasFailed } = useLoaded(lessonId, () => getBuilderLesson(lessonId))
  // Null and undefined differ here: null, like a deleted lesson, ends at the notice, while
  // undefined still waits at the preloader below.
  if (hasFailed || lesson === null || lesson?.deleted) return <NotOpened />
  if (!lesson) return <Preloader />
  return <OpenLesson lesson={lesson} mode={manner === 'present' ? CARD_VIEW_MODE.PRESENTER : CARD_VIEW_MODE.BUILDER} />
}

function OpenLesson({ lesson, mode }: { lesson: Lesson; mode: CardMode }) {
  const [session, setSession] = useState<{ controller: LessonEditingController }>()

  // The controller lives as long as its lesson. With another lesson the cleanup runs first, so the
  // old controller is destroyed and `LessonEditStore` is reset before the next controller is
  // built.
  useLayoutEffect(() => {
    const controller = new LessonEditingController({
      lesson,
      // This reads `controller`, so it must not be called before the constructor has returned: the
      // constant would have no value yet, and reading it would throw.
      onChange: () => {
        showInStores(controller)
        // A new object around the same controller. React skips a state that is identical to the
        // last one, so setting the controller itself would draw nothing after the first change.
        setSession({ controller })
      },
    })
    controller.setDefaultCardSelection()
    LessonToolStore.reset()
    return () => {
      controller.destroy()
      LessonEditStore.reset()
    }
  }, [lesson])

  // Until the first `onChange` there is no session. By then the stores have been filled too, as
  // they come first in that callback.
  if (!session) return <Preloader />
  const { controller } = session
  const handlers: EditHandlers = {
    onCardEvent: (event) => controller.handleCardEvent(event),
    onComponentEvent: (event) => controller.handleComponentEvent(event),
  }
  return (
    <main className="ov-stage-page">
      <StageTools {...handlers} />
      <LessonStage {...handlers} mode={mode} userComponentSelections={controller.getOtherUserComponentSelections()} />
      <CardStrip
        {...handlers}
        mode={mode === CARD_VIEW_MODE.BUILDER ? CARD_VIEW_MODE.THUMB : CARD_VIEW_MODE.PRESENTER_THUMB}
      />
    </main>
  )
}

const CardStrip = observer(function CardStrip({ mode, onCardEvent }: EditHandlers & { mode: CardMode }) {
  // Sections go before the numbering, so a section followed by two cards gives buttons numbered 1
  // and 2, not 2 and 3.
  const cards = LessonEditStore.cards.filter((card) => !isSegmentCard(card))
  return (
    <nav className="ov-stage-page__cards">
      {cards.map((card, index) => {
        const Thumbnail = CardRendererFactory.create(mode, card.type)
        const data = { card, replaceSelection: true }
        return (
          <button
            key={card.id}
            type="button"
            className="ov-thumb"
            aria-label={stringFormat(lang.lesson.carousel.card, index + 1)}
            aria-current={card.id === LessonActiveCardStore.card?.id || undefined}
            onClick={() => sendEdit(onCardEvent, { type: CARD_EVENT.SELECTION_CHANGE, data })}
          >
            <Thumbnail model={card} width={96} height={72} />
          </button>
        )
      })}
    </nav>
  )
})
