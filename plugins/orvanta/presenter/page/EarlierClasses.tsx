import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import type { EarlierSession } from '#tenant-server/contract/sessions.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ClassSessionController } from '../session/ClassSessionController.ts'
import { useSessionAction } from './useSessionAction.ts'

interface EarlierClassesProps {
  lesson: Lesson
  activeId?: string
  renderCard(card: Card, label: string): ReactNode
}

/** At the end of the strip, what other classes have left with the lesson, by class and day. */
export const EarlierClasses = observer(function EarlierClasses({ lesson, activeId, renderCard }: EarlierClassesProps) {
  const { trackerId, isPassed } = LessonSessionStore
  const { value: sessions = [] } = useLoaded(`${lesson.id} ${trackerId}`, () =>
    trackerId ? ClassSessionController.findEarlier(lesson.id) : undefined,
  )
  return sessions.map((session) => {
    const polls = lesson.cards.filter((card) => isPassed(card) && card.askedIn === session.id)
    if (polls.length === 0 && !session.hasBoard) return null
    return <EarlierClass key={session.id} {...{ session, polls, lesson, activeId, renderCard }} />
  })
})

interface EarlierClassProps extends EarlierClassesProps {
  session: EarlierSession
  polls: Card[]
}

function EarlierClass({ session, polls, lesson, activeId, renderCard }: EarlierClassProps) {
  const { id, className, startedAt, hasBoard } = session
  const [isOpened, setIsOpened] = useState(false)
  const { run, marks } = useSessionAction<'bringBack'>()
  const isOpen = isOpened || polls.some((card) => card.id === activeId)
  const name = `${className ?? lang.classSession.classTitleFallback}, ${DateFormatter.format(startedAt, 'SHORT_DATE')}`
  return (
    <>
      <li className="ov-lesson-presenter-carousel__class">
        <button
          type="button"
          className="button button-tertiary"
          aria-expanded={isOpen}
          onClick={() => setIsOpened(!isOpen)}
        >
          {name}
        </button>
        {isOpen && hasBoard && (
          <Button
            {...marks('bringBack')}
            buttonType={3}
            text={lang.lessonPresenter.toolCarousel.bringBack}
            onClick={() => run('bringBack', () => ClassSessionController.bringBack(lesson.id, id))}
          />
        )}
      </li>
      {isOpen &&
        polls.map((card, index) => {
          const label = card.name ?? stringFormat(lang.lesson.carousel.card, index + 1)
          return (
            <li key={card.id}>
              {renderCard(card, `${name}: ${label}`)}
              <small>{label}</small>
            </li>
          )
        })}
    </>
  )
}
