/*
 * Lets the teacher choose the receivers of a card and hands them on as a list of groups and a list
 * of connected users. One list of chosen ids serves all kinds; each render filters it by the
 * selected kind and by who is there now, so at most one of the two lists is filled. While mounted,
 * the panel keeps a flag in the session store raised.
 */
import clsx from 'clsx'
import { Fragment, useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import type { ConnectedUser, SectionInfo } from '#tenant-server/contract/sessions.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { isHandset } from '../session/ConnectedUserStore.ts'

interface SharePanelProps extends Pick<SectionInfo, 'roster' | 'grouping'> {
  connectedStudents: readonly ConnectedUser[]
  /** Two empty lists mean all students. */
  onShareTo(groups: { id: string }[], users: ConnectedUser[]): unknown
}

/**
 * The id is a group's own, a connected student's userToken, or the roster id of an absent one.
 */
interface Choice {
  id: string
  name: string
  isAbsent?: boolean
  /** Stands above the choices that share it. */
  heading?: string
}

/** Chooses who gets the card: everybody, some groups, or some of those who are connected. */
export function LessonSharePanel({ roster, grouping, connectedStudents, onShareTo }: SharePanelProps) {
  const texts = lang.lessonPresenter.lessonSharePanel
  const [kind, setKind] = useState<'all' | 'groups' | 'individuals'>('all')
  const [chosenIds, setChosenIds] = useState<string[]>([])
  useEffect(() => {
    LessonSessionStore.setIsChoosingReceivers(true)
    // Lowers the flag however the panel goes away, whether or not anything was shared.
    return () => LessonSessionStore.setIsChoosingReceivers(false)
  }, [])
  // A handset shows no card.
  const present = connectedStudents.filter((student) => !isHandset(student))
  // Groups of one grouping stay side by side, which the heading test in the list relies on: with
  // headings A, A, B, a title is drawn above the first and the third.
  const groups = grouping.flatMap(({ name: heading, groups }) =>
    groups.map(({ id, name = '' }): Choice => ({ id, name, heading })),
  )
  // Matches roster ids with sourceSystemUserId. A student connected by handset alone was filtered
  // out above, so the roster entry counts as absent and can't be ticked.
  const absent = roster.filter(({ id }) => !present.some(({ sourceSystemUserId }) => sourceSystemUserId === id))
  const students = [
    ...present.map(({ userToken, userName }): Choice => ({ id: userToken, name: userName })),
    ...absent.map(
      ({ id, firstname = '', lastname = '' }): Choice => ({
        id,
        name: `${firstname} ${lastname}`,
        isAbsent: true,
      }),
    ),
  ]
  // The empty list for everybody hides the checkboxes.
  const choices = { all: [], groups, individuals: students }[kind]
  const chosenGroups = kind === 'groups' ? groups.filter(({ id }) => chosenIds.includes(id)) : []
  // Ids of students who left stay in chosenIds but drop out here: of three ticked with one gone,
  // two are sent.
  const chosenUsers = kind === 'individuals' ? present.filter(({ userToken }) => chosenIds.includes(userToken)) : []
  const kinds = [
    ['all', texts.shareToAll, true],
    ['groups', texts.shareToGroups, groups.length > 0],
    ['individuals', texts.shareToIndividuals, students.length > 0],
  ] as const
  // Switching the kind clears nothing, so earlier ticks are back when the teacher returns to it.
  const toggle = (id: string) =>
    setChosenIds(chosenIds.includes(id) ? chosenIds.filter((other) => other !== id) : [...chosenIds, id])
  return (
    <section className="ov-lesson-share-panel" aria-label={texts.title}>
      <div className="ov-segmented">
        {kinds.map(([name, label, isOffered]) => (
          <button
            key={name}
            type="button"
            disabled={!isOffered}
            aria-pressed={name === kind}
            onClick={() => setKind(name)}
          >
            {label}
          </button>
        ))}
      </div>
      {choices.length > 0 && (
        <div className="ov-lesson-share-panel__choices">
          {choices.map(({ id, name, isAbsent, heading }, index) => (
            <Fragment key={id}>
              {heading !== choices[index - 1]?.heading && <h3>{heading}</h3>}
              <label className={clsx('ov-check', isAbsent && 'is-disabled')}>
                <input
                  type="checkbox"
                  aria-description={heading}
                  disabled={isAbsent}
                  checked={chosenIds.includes(id)}
                  onChange={() => toggle(id)}
                />
                <i />
                <span>{name}</span>
              </label>
            </Fragment>
          ))}
        </div>
      )}
      <Button
        buttonType={1}
        text={texts.shareCard}
        // With nobody chosen, or all of them gone, the card would go to the whole class.
        disabled={kind !== 'all' && chosenGroups.length + chosenUsers.length === 0}
        onClick={() => onShareTo(chosenGroups, chosenUsers)}
      />
    </section>
  )
}
