/*
 * Draws the left side of a leaderboard: controls for view, period and search above a sortable list
 * of rows. All state lives in the Leaderboard that is passed in; these components read it as
 * observers and call its methods, so a change there redraws them. A row is either a student or a
 * badge, told apart by its personDTO, and both kinds share the same three columns. While there are
 * no rows, NoRows tells a failure, a load under way and an empty answer apart.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Multiselect } from '#ui-kit/elements/choices/Multiselect.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { ListHeadings } from '#ui-kit/elements/lists/ListHeadings.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { useCellKeys } from '#ui-kit/focus/useCellKeys.ts'
import { StudentName } from '../class-page/roster/RosterStudentList.tsx'
import { type LeaderboardRow, VIEWS, type View } from './BadgeTrackerService.ts'
import { BadgeListEmptyState, BadgePicture } from './badgeParts.tsx'
import { idOf, type Leaderboard, type SortField } from './Leaderboard.ts'
import type { PeriodName } from './periods.ts'

interface BoardProps {
  board: Leaderboard
}

type Option<Id = string> = { id: Id; text: string }

/**
 * A function, not a constant, so that the texts are read when a control is drawn and not when the
 * module loads. The field names match Option.
 */
const choiceProps = () => {
  const { list: emptyList, filter: emptyFilter } = lang.core.empty.reactWidget
  return { textField: 'text', valueField: 'id', messages: { emptyList, emptyFilter } }
}

/** The students of a class, or the badges that it has earned, with their figures for a period. */
export const BadgeLeaderboard = observer(function BadgeLeaderboard(props: BoardProps & { onRowDidClick: () => void }) {
  const { board, onRowDidClick } = props
  const { sort } = lang.class.badgeList
  // The row buttons are out of the tab order with tabIndex -1, so the keyboard reaches them
  // through these handlers. The name given here is the class of those buttons, and the two must
  // stay the same.
  const rowKeys = useCellKeys<HTMLUListElement>('list-item')
  // "as const" keeps the field names as literal types; without it they would be plain strings and
  // couldn't index board.isAscending.
  const columns = [
    ['name', sort.name, 'alpha'],
    ['totalBadges', sort.badges, 'numeric'],
    ['totalPoints', sort.points, 'numeric'],
  ] as const
  // Each heading gets its own direction even when another column is the sorted one, since the
  // board keeps one direction per field.
  const headings = columns.map(([sortField, title, sortStyle]) => ({
    title,
    sortField,
    sortStyle,
    isSelected: board.sortBy === sortField,
    isSortedAscending: board.isAscending[sortField],
  }))
  // The callback runs on each click, also on the row that is already selected. A selection that
  // doesn't change would trigger nothing by itself, so this is how the click can still open the
  // details.
  const handleClick = (row: LeaderboardRow) => {
    board.select(row)
    onRowDidClick()
  }
  return (
    <div className="ov-class-list ov-leaderboard">
      <LeaderboardControls board={board} />
      {board.rows.length === 0 ? (
        <NoRows board={board} />
      ) : (
        <ul {...rowKeys} className="ov-list resources" aria-label={lang.class.tree.teacher.leaderboard}>
          <ListHeadings headings={headings} onSort={(field) => board.sort(field as SortField)} />
          {board.rows.map((row) => (
            <li key={idOf(row)}>
              <button
                type="button"
                tabIndex={-1}
                className="list-item"
                aria-current={idOf(row) === board.selectedId || undefined}
                onClick={() => handleClick(row)}
              >
                {'personDTO' in row ? <StudentName student={row.personDTO} /> : <BadgeName {...row} />}
                <Figure label={sort.badges} value={board.countOf(row)} />
                <Figure label={sort.points} value={board.pointsOf(row)} />
              </button>
            </li>
          ))}
        </ul>
      )}
    </div>
  )
})

const LeaderboardControls = observer(function LeaderboardControls({ board }: BoardProps) {
  const { filter, search, tooltip } = lang.class.badgeList
  // PERSON_VIEW isn't offered here. A student gets no choice of view at all and stays in the one
  // that the board set for her.
  const views = [
    { id: VIEWS.STUDENT_VIEW, text: filter.view.student },
    { id: VIEWS.BADGE_VIEW, text: filter.view.badge },
  ]
  // The choices follow the keys of board.periods, in their order, so each key needs a text in
  // filter.date.
  const periods = (Object.keys(board.periods) as PeriodName[]).map((id) => ({ id, text: filter.date[id] }))
  return (
    <div className="ov-leaderboard__controls">
      {!board.reader.isStudent && (
        <Field label={filter.view.label}>
          {(control) => (
            <DropdownList
              {...control}
              {...choiceProps()}
              data={views}
              value={board.view}
              onChange={(option) => board.changeView((option as Option<View>).id)}
            />
          )}
        </Field>
      )}
      <Field label={filter.date.label}>
        {(control) => (
          <DropdownList
            {...control}
            {...choiceProps()}
            data={periods}
            value={board.period}
            onChange={(option) => board.changePeriod((option as Option<PeriodName>).id)}
          />
        )}
      </Field>
      <div className="ov-leaderboard__search">
        <Multiselect
          {...choiceProps()}
          aria-label={search.placeholder}
          placeholder={search.placeholder}
          data={board.listData?.map(toOption)}
          value={board.searchList.map(toOption)}
          onChange={(picked) => board.search((picked as Option[]).map(({ id }) => id))}
        />
        {board.searchList.length > 0 && (
          <IconButton icon="p-icon-times" label={tooltip.clearSearch} onClick={() => board.search([])} />
        )}
      </div>
    </div>
  )
})

/**
 * The option's id has to come from idOf, because board.search compares the picked ids with idOf of
 * the loaded rows.
 */
const toOption = (row: LeaderboardRow): Option => ({
  id: idOf(row),
  text: 'personDTO' in row ? formatUserFullname(row.personDTO) : row.name,
})

const NoRows = observer(function NoRows({ board }: BoardProps) {
  const { header, description } = lang.class.badgeList.empty.roster
  // The failure has to be asked for first: it is set only while listData is undefined, so the next
  // line would otherwise show the skeleton for good. A retry clears it, and the skeleton is back
  // until the answer comes.
  if (board.failure) return <ListFailure failure={board.failure} onRetry={() => board.refresh()} />
  if (!board.listData) return <div className="ov-skeleton ov-class-skeleton" />
  // From here on the rows have come and there are none. Just the badge view names the period in
  // its empty state.
  if (board.view === VIEWS.BADGE_VIEW) return <BadgeListEmptyState period={board.period} />
  return <EmptyState wrapperCls="p-icon-user-group" title={header} description={description} />
})

function BadgeName({ name, badgeImageData }: { name: string; badgeImageData: string }) {
  return (
    <>
      <BadgePicture address={badgeImageData} />
      <bdi className="ov-cut ov-grow">{name}</bdi>
    </>
  )
}

function Figure({ label, value }: { label: string; value: number }) {
  // A value of -2 is marked as negative, 0 is not. The title says what the number means, as the
  // cell itself holds only the number.
  return (
    <span className={clsx('ov-leaderboard__figure ov-num', value < 0 && 'negative')} title={label}>
      <bdi>{value}</bdi>
    </span>
  )
}
