/*
 * Puts the facts around a poll beside its answers: its card, its start and the students who are
 * silent, as names or as a number. The helpers are exported so that the results header and the
 * history strip use the same rules.
 */
import { lang } from '#foundation/locale/lang.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import type { SilentUser } from '#tenant-server/contract/polls.ts'
import { FittedCard } from '../FittedCard.tsx'
import type { PollRecord } from '../service/PollRecord.ts'

/** On which card and when a poll was asked, and who didn't answer. */
export function PollDetails({ poll, showNames }: { poll: PollRecord; showNames: boolean }) {
  const { asked, notAnswered, everybodyAnswered } = lang.presenter.pollresults
  // The list is also empty when nothing is known of silent students, so "everybody answered" needs
  // at least one response too.
  const silent = listSilentUsers(poll)
  return (
    <div className="poll-details">
      {Boolean(poll.card?.components?.length) && <FittedCard card={poll.card!} width={248} height={186} />}
      <dl>
        <dt>{asked}</dt>
        <dd>{formatStart(poll)}</dd>
        {silent.length > 0 && (
          <>
            <dt>{notAnswered}</dt>
            <dd>{showNames ? silent.map(({ userName }) => userName).join(', ') : silent.length}</dd>
          </>
        )}
      </dl>
      {silent.length === 0 && Boolean(poll.responses?.length) && <p>{everybodyAnswered}</p>}
    </div>
  )
}

/** While a poll runs the session knows it best. */
export function listSilentUsers({ status, unrespondedUsers, silentUsers = [] }: PollRecord): SilentUser[] {
  // An empty object still counts as the session's word and gives an empty list, without a look at
  // silentUsers.
  return status !== 'STOPPED' && unrespondedUsers ? Object.values(unrespondedUsers) : silentUsers
}

export function formatStart({ startTime }: PollRecord): string {
  // Without this check dayjs would take a missing time as now.
  return startTime ? dayjs(startTime).format('ll, LT') : ''
}
