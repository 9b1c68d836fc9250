/*
 * Lists the polls held in sessions without a class, each as a link to its history. The rows take
 * their title from the lessons used, or a fallback label where these give no name, and the start
 * of the session as their second line.
 */
import './status.css'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { ClassService } from '../services/ClassService.ts'
import { TitledCard } from '../shell/blocks.tsx'
import { nameLessons } from './describeStatus.ts'
import { RowHead } from './statusLists.tsx'

/** The polls of sessions without a class, which stand under none. */
export function OpenClassPolls() {
  const { value } = useLoaded('', () => ClassService.getSessions())
  const { poll } = lang.class
  const sessions = value?.sessionTrackers ?? []
  // While loading, after a failure and with no sessions alike, nothing is drawn, not even the
  // heading.
  if (sessions.length === 0) return null
  return (
    <TitledCard title={lang.classSession.classTitleFallback}>
      <div className="ov-open-class-polls">
        {sessions.map((session) => (
          <a key={session.id} className="list-item ov-status-row" href={`#!/pollHistoryViewer/${session.id}`}>
            <RowHead
              title={nameLessons(session) || poll.emptyLessonLabel}
              meta={DateFormatter.format(session.startDate, 'DAY_AND_HOUR')}
            />
          </a>
        ))}
      </div>
    </TitledCard>
  )
}
