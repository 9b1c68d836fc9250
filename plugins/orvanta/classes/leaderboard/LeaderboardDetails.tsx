/*
 * Shows what lies behind the selected row: awards of a student, awards of a badge, or the students
 * who have a badge. The board supplies the question as badgeDetail, the answer is loaded whenever
 * that question changes, and Details picks the kind of list by which field the answer has.
 * Removing an award refreshes the board with its selection kept, and the board's refresh counter
 * then makes this panel load again. Nothing is drawn without a selected row.
 */
import { reaction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useEffectEvent } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { labelled } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { BadgeDetails, BadgeRecipient, BadgeTracker } from '#tenant-server/contract/badges.ts'
import { InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { PanelContainer } from '#ui-kit/elements/lists/PanelContainer.tsx'
import { Awaited } from '../class-page/shell/blocks.tsx'
import { deleteAfterQuestion } from '../class-page/shell/deleteAfterQuestion.ts'
import { BadgeTrackerService } from './BadgeTrackerService.ts'
import { BadgeListEmptyState, BadgePicture, PointsMark } from './badgeParts.tsx'
import type { Leaderboard } from './Leaderboard.ts'
import type { PeriodName } from './periods.ts'

/** The awards or students behind the selected row. */
export const LeaderboardDetails = observer(function LeaderboardDetails({ board }: { board: Leaderboard }) {
  const { badgeDetail } = board
  // The question serves as key in the form of text, because badgeDetail is a new object whenever
  // it is worked out again. Equal contents give equal text and so no new load.
  const answer = useLoaded(
    JSON.stringify(badgeDetail),
    () => badgeDetail && BadgeTrackerService.getBadgeListDetails(badgeDetail),
  )
  // Gives the effect the newest reload without making it a dependency, so the reaction is set up
  // again only for another board.
  const reload = useEffectEvent(answer.reload)
  // After a refresh under the same selection the question is often word for word the same, so the
  // key alone wouldn't load the details again. The counter does; its value at the start triggers
  // nothing.
  useEffect(
    () =>
      reaction(
        () => board.refreshes,
        () => reload(),
      ),
    [board],
  )
  if (!badgeDetail) return null
  return (
    <Awaited answer={answer}>
      {(details) => <Details {...details} period={board.period} onRemoveBadge={() => board.refresh(false)} />}
    </Awaited>
  )
})

function Details({ period, ...details }: BadgeDetails & { period: PeriodName; onRemoveBadge: () => unknown }) {
  const { personDTO, badge, badgeTrackerDTOs, badgeTrackerList, badgeSectionPersonCountList, onRemoveBadge } = details
  // The first list that is present wins, even an empty one, since ?? passes over null and
  // undefined only. An empty list then leads to the empty state below.
  const rows =
    badgeTrackerDTOs?.map((award) => (
      <StudentBadgeTrackerItem key={award.id} award={award} onRemove={onRemoveBadge} />
    )) ??
    badgeTrackerList?.map((award) => <StudentBadgeAwardItem key={award.id} {...award} />) ??
    badgeSectionPersonCountList?.map((recipient) => <BadgeStudentItem key={recipient.studentDTO.id} {...recipient} />)
  // An answer that names neither a person nor a badge has no title to show, so the panel stays
  // away altogether.
  if (!personDTO && !badge) return null
  return (
    <PanelContainer
      className="ov-badge-details"
      title={<bdi>{personDTO ? formatUserFullname(personDTO) : badge?.name}</bdi>}
    >
      {badge && badgeTrackerList && <BadgePicture isLarge address={badge.badgeImageData} />}
      {rows?.length ? <ul className="resources badge-details">{rows}</ul> : <BadgeListEmptyState period={period} />}
    </PanelContainer>
  )
}

function StudentBadgeTrackerItem({ award, onRemove }: { award: BadgeTracker; onRemove: () => unknown }) {
  const { details, confirmation, removeError } = lang.class.badgeList
  const time = `${DateFormatter.format(award.awardTime, 'SHORT_DATE')} ${DateFormatter.format(award.awardTime, 'HOUR')}`
  // Only a truthy result of the question and the deletion calls onRemove. The item isn't taken out
  // here; it goes when the refreshed board has the details loaded again.
  const remove = async () => {
    const { title, message: msg, yes: yesText, no: noText } = confirmation
    const question = { title, msg, yesText, noText, errorText: removeError }
    if (await deleteAfterQuestion(question, () => BadgeTrackerService.deleteBadgeTracker(award.id))) onRemove()
  }
  return (
    <li>
      <BadgePicture address={award.badgeImageData} />
      <Lines name={award.badgeName} lines={[[details.assignedLabel, time]]} />
      <PointsMark points={award.points} />
      <IconButton icon="p-icon-trash-o" label={confirmation.yes} onClick={remove} />
    </li>
  )
}

function StudentBadgeAwardItem({ badgeImageData, badgeName, awardTime, points, notes }: BadgeTracker) {
  const { awardedLabel, pointsLabel, commentsLabel } = lang.class.badgeList.details
  // A line whose value is an empty string is left out below, such as an award without notes. The
  // test is for '' and not for a falsy value, so 0 points still get their line.
  const lines: Line[] = [
    [awardedLabel, DateFormatter.format(awardTime)],
    [pointsLabel, points],
    [commentsLabel, notes],
  ]
  return (
    <li>
      <BadgePicture address={badgeImageData} />
      <Lines name={badgeName} lines={lines.filter(([, value]) => value !== '')} />
    </li>
  )
}

function BadgeStudentItem({ studentDTO, lastAwarded, totalBadges }: BadgeRecipient) {
  const { lastAwardedLabel, timesAwardedLabel } = lang.class.badgeList.details
  const lines: Line[] = [
    [lastAwardedLabel, DateFormatter.format(lastAwarded, 'SHORT_DATE')],
    [timesAwardedLabel, totalBadges],
  ]
  return (
    <li>
      <InitialsAvatar user={studentDTO.profile ?? studentDTO} />
      <Lines name={formatUserFullname(studentDTO)} lines={lines} />
    </li>
  )
}

type Line = [label: string, value: ReactNode]

/**
 * The label is also the key of its line, so the labels within one item have to differ.
 */
function Lines({ name, lines }: { name: string; lines: Line[] }) {
  return (
    <div className="ov-class-row">
      <b>
        <bdi>{name}</bdi>
      </b>
      {lines.map(([label, value]) => (
        <small key={label}>{labelled(label, <bdi>{value}</bdi>)}</small>
      ))}
    </div>
  )
}
