/*
 * Merges polls and assessments that belong to no class into one list. Both come from a single
 * request; each entry is paired with a date, and the pairs are sorted together, since neither
 * source alone gives the common order.
 */
import './status.css'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { joinMeta } from '#foundation/locale/joinMeta.ts'
import { lang } from '#foundation/locale/lang.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { DeliveredAssessment, PollSession } from '#tenant-server/contract/classes.ts'
import { ClassService } from '../services/ClassService.ts'
import { TitledCard } from '../shell/blocks.tsx'
import { nameLessons } from './describeStatus.ts'
import { AssessmentLink, RowHead, RunningTag } from './statusLists.tsx'

/** What was asked and given without a class, and so stands under none: the latest first. */
export function OpenClassWork() {
  const { value } = useLoaded('', () => ClassService.getSessions())
  // Until the answer is there, or if either list is missing from it, empty lists stand in, and the
  // card is left out.
  const { sessionTrackers = [], assessments = [] } = value ?? {}
  // The two kinds keep their date under different names, so each is brought to one shape here.
  // Sessions dated 100 and 300 and an assessment dated 200 end up as 300, 200, 100. The array is
  // new at each draw, so sorting it in place changes no loaded data.
  const rows = [
    ...sessionTrackers.map((session) => ({ date: session.startDate, row: <PollsRow key={session.id} {...session} /> })),
    ...assessments.map((item) => ({
      date: item.deliveredDate,
      row: <AssessmentRow key={item.assessmentToken} {...item} />,
    })),
  ]
  if (rows.length === 0) return null
  return (
    <TitledCard title={lang.classSession.classTitleFallback}>
      <div className="ov-open-class-work">{rows.sort((a, b) => b.date - a.date).map(({ row }) => row)}</div>
    </TitledCard>
  )
}

/**
 * A session whose lessons give no name gets the fallback label, so the link is never without text.
 */
function PollsRow(session: PollSession) {
  const { emptyLessonLabel, pollCount } = lang.class.poll
  return (
    <a className="list-item ov-status-row" href={`#!/pollHistoryViewer/${session.id}`}>
      <RowHead title={nameLessons(session) || emptyLessonLabel} meta={describeWork(pollCount, session.startDate)} />
    </a>
  )
}

function AssessmentRow(item: DeliveredAssessment) {
  const { assessment } = lang.feedAttachment.attachmentListItemDisplayText
  return (
    <AssessmentLink item={item}>
      <RowHead title={item.assessmentName} meta={describeWork(assessment, item.deliveredDate)}>
        {item.isRunning && <RunningTag />}
      </RowHead>
    </AssessmentLink>
  )
}

/**
 * Names the kind beside the date, because polls and assessments stand mixed in one list.
 */
const describeWork = (kind: string, date: number) => joinMeta(kind, DateFormatter.format(date, 'DAY_AND_HOUR'))
