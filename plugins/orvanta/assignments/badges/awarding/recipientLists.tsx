/*
 * Draws the people who can receive a badge, either as single students or as groups under their
 * groupings. Both lists use the same tile, which reports a click to the store by id and shows as
 * pressed while that id is selected. The store turns group ids into students, so nothing here
 * needs to know who is finally awarded. Where a class has no students, links to other pages take
 * the place of the list.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import type { BadgingStore } from './BadgingStore.ts'

interface StoreProps {
  store: BadgingStore
}

/** The students of the class, with all that they have earned in it. */
export const StudentBadgeList = observer(function StudentBadgeList({ store }: StoreProps) {
  const texts = lang.badge.assigning.student
  if (store.studentsBadgeData.length === 0) return <BadgingAssignEmptyState store={store} />
  // A person without a profile is passed to the avatar directly. Totals can fall below zero, which
  // gets a class of its own, and bdi keeps the minus sign with its number in text that runs from
  // right to left.
  return (
    <ul className="ov-badging__tiles user-list-badge">
      {store.studentsBadgeData.map(({ personDTO, totalBadges, totalPoints }) => (
        <Tile key={personDTO.id} store={store} id={personDTO.id}>
          <span className="ov-badging__avatar" aria-hidden>
            <InitialsAvatar user={personDTO.profile ?? personDTO} size="large" />
          </span>
          <b dir="auto">{formatUserFullname(personDTO)}</b>
          <small title={texts.badgeCountLbl}>
            {totalBadges} {stringFormat(texts.badges, totalBadges)}
          </small>
          <small title={texts.totalPointsLbl} className={clsx(totalPoints < 0 && 'negative')}>
            <bdi>{totalPoints}</bdi> {stringFormat(texts.points, totalPoints)}
          </small>
        </Tile>
      ))}
    </ul>
  )
})

/** The groups of the class under their groupings. */
export const BadgingGroupList = observer(function BadgingGroupList({ store }: StoreProps) {
  const { emptyBadgesTitle, emptyBadgesDescription } = lang.badge.badgePanel.groups
  // Groupings without groups are left out, so that no bare heading is drawn. A class that has only
  // such groupings gets the empty state.
  const groupings = store.groupsData.filter(({ studentGroups }) => studentGroups.length > 0)
  if (groupings.length === 0) {
    return <EmptyState wrapperCls="p-icon-user-group" title={emptyBadgesTitle} description={emptyBadgesDescription} />
  }
  // The tile's id is what the store later looks up among its groups, so each group listed here
  // must have one. Members are named for information and can't be clicked singly.
  return groupings.map(({ id, name, studentGroups }) => (
    <section key={id} aria-label={name}>
      <h3 dir="auto">{name}</h3>
      <ul className="ov-badging__tiles">
        {studentGroups.map((group) => (
          <Tile key={group.id} store={store} id={group.id!}>
            <span className="p-icon-user-group" aria-hidden />
            <b dir="auto">{group.name}</b>
            {group.students.map((student) => (
              <small key={student.id}>{formatUserFullname(student)}</small>
            ))}
          </Tile>
        ))}
      </ul>
    </section>
  ))
})

/**
 * Pressed follows the raw ids and not the derived students, so a tile shows just what was clicked
 * or selected with all. As an observer, it follows the selection by itself.
 */
const Tile = observer(function Tile({ store, id, children }: StoreProps & { id: string; children: ReactNode }) {
  return (
    <li>
      <button
        type="button"
        className="ov-badging__tile"
        aria-pressed={store.selectedIds.includes(id)}
        onClick={() => store.select(id)}
      >
        {children}
      </button>
    </li>
  )
})

function BadgingAssignEmptyState({ store }: StoreProps) {
  const texts = lang.badge.component.assignEmptyState
  // The window is mounted apart from the page, so it is closed here explicitly once the route is
  // set. Passing false closes it outright, where a call without a value would flip its state.
  const leaveFor = (route: string) => {
    AppRouter.navigate(route)
    store.toggleWindowVisibility(false)
  }
  return (
    <EmptyState wrapperCls="p-icon-trophy" title={texts.title} description={texts.description1}>
      <p>{texts.description2}</p>
      <div className="ov-buttons mod-center">
        <Button text={texts.classCreateBtnLbl} action={() => leaveFor('/class')} />
        <Button text={texts.badgeCreateBtnLbl} action={() => leaveFor('/drive')} />
      </div>
    </EmptyState>
  )
}
