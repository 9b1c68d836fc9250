/*
 * Shows the polls of a lesson that were asked in earlier sessions, grouped by session under a
 * heading that folds. The sessions are fetched for the lesson and the current tracker, matched
 * with the lesson's passed cards by the session each was asked in, and named only once those
 * without polls are gone. Each group keeps its own open state, and the cards themselves are drawn
 * by the caller through `renderCard`.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import type { EarlierSession } from '#tenant-server/contract/sessions.ts'
import { ClassSessionController } from '../session/ClassSessionController.ts'

interface EarlierClassesProps {
  lesson: Lesson
  activeId?: string
  /**
   * Gets a label that includes the class, as in the heading, so that cards with the same number in
   * different groups can be told apart.
   */
  renderCard(card: Card, label: string): ReactNode
}

/** At the end of the strip, the polls of other classes, by class and day. */
export const EarlierClasses = observer(function EarlierClasses({ lesson, activeId, renderCard }: EarlierClassesProps) {
  const { trackerId, isPassed } = LessonSessionStore
  // Both ids are in the key because the answer depends on both. Without a tracker nothing is asked
  // of the server, `sessions` stays empty and nothing is drawn.
  const { value: sessions = [] } = useLoaded(`${lesson.id} ${trackerId}`, () =>
    trackerId ? ClassSessionController.findEarlier(lesson.id) : undefined,
  )
  // A session whose polls are no longer in the lesson, or not passed, leaves no empty heading
  // behind.
  const left = sessions
    .map((session) => ({ session, polls: lesson.cards.filter((one) => isPassed(one) && one.askedIn === session.id) }))
    .filter(({ polls }) => polls.length > 0)
  // Named after the filter, so that a dropped session does not force a time onto the one that is
  // left. The names come back in the order of `left`, which is why the index below fits.
  const names = nameSessions(left.map(({ session }) => session))
  return left.map(({ session, polls }, index) => (
    <EarlierClass key={session.id} name={names[index]!} {...{ polls, activeId, renderCard }} />
  ))
})

/** By class and day, and where a class has had several that day also by the time. */
export function nameSessions(sessions: readonly Pick<EarlierSession, 'className' | 'startedAt'>[]): string[] {
  // Only a missing class name gets the fallback, so all nameless sessions of one day share a name
  // at this point.
  const names = sessions.map(({ className, startedAt }) =>
    [className ?? lang.classSession.classTitleFallback, DateFormatter.format(startedAt, 'SHORT_DATE')].join(', '),
  )
  return names.map((name, index) => {
    // A name that occurs once has the same first and last position. With 'Open Class, 5/8/2026' at
    // 0 and 2 the positions differ, and both get their time; 'Maths 5B, 5/8/2026' at 1 is found at
    // 1 from either end and stays short.
    const isAlone = names.indexOf(name) === names.lastIndexOf(name)
    return isAlone ? name : `${name} ${DateFormatter.format(sessions[index]!.startedAt, 'HOUR')}`
  })
}

interface EarlierClassProps extends Omit<EarlierClassesProps, 'lesson'> {
  name: string
  polls: Card[]
}

function EarlierClass({ name, polls, activeId, renderCard }: EarlierClassProps) {
  const [isOpened, setIsOpened] = useState(false)
  // The group that holds the active card is open whatever was pressed, so that the card in use
  // cannot be folded away. It follows the button again once another card is active.
  const isOpen = isOpened || polls.some((card) => card.id === activeId)
  return (
    <>
      <li className="ov-lesson-presenter-carousel__class">
        <button
          type="button"
          className={clsx('button button-tertiary', isOpen ? 'p-icon-caret-left' : 'p-icon-caret-right')}
          aria-expanded={isOpen}
          onClick={() => setIsOpened(!isOpen)}
        >
          <span>
            {name} <small>{lang.presenter.pollresults.history}</small>
          </span>
        </button>
      </li>
      {isOpen &&
        polls.map((card, index) => {
          // The number counts within this group, not within the lesson: a first card without a
          // name is number 1.
          const label = card.name ?? stringFormat(lang.lesson.carousel.card, index + 1)
          return (
            <li key={card.id}>
              {renderCard(card, labelledText(name, label))}
              <small>{label}</small>
            </li>
          )
        })}
    </>
  )
}
