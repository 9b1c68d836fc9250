import './poll-results.css'
import { observer } from 'mobx-react-lite'
import { useCallback, useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { TryAgain } from '../../open-class/TryAgain.tsx'
import type { QuestionSession } from '../../session/sessionRecords.ts'
import { IconButton } from '../IconButton.tsx'
import { PollLookups } from '../service/PollLookups.ts'
import type { PollRecord } from '../service/PollRecord.ts'
import { usePollRecords } from '../service/PollRecords.ts'
import { PollHistoryList } from './PollHistoryList.tsx'
import { PollResults, type ResultsLook } from './PollResults.tsx'

/** How often a running poll is read again where no session tells of its answers. */
const REFRESH_TIME = 3000

export interface PollResultsModuleProps {
  /** Whose polls are shown: an earlier session's, else a lesson's in a class, else those of the running session. */
  sessionTrackerId?: string
  lessonId?: string
  sectionId?: string
  /** The running poll, which is shown and followed. */
  activeItem?: QuestionSession | null
  /** The poll to show at first, in place of the latest. */
  selectionId?: string
  historyExpanded?: boolean
  onAddCard?: (card: NewCard) => unknown
  onHide?: () => unknown
}

/** The results of a session's or a lesson's polls, one at a time, over the strip of them all. */
export const PollResultsModule = observer(function PollResultsModule(props: PollResultsModuleProps) {
  const { activeItem, onAddCard, onHide } = props
  const texts = lang.presenter.pollresults
  const [history, loadHistory] = useHistory(props)
  const [chosenId, setChosenId] = useState(props.selectionId)
  const [look, setLook] = useState<ResultsLook>({ view: 'bars', showNames: false })
  const [historyExpanded, setHistoryExpanded] = useState(props.historyExpanded ?? true)
  const runningId = activeItem?.id
  const items = Array.isArray(history) ? history : []
  const selectedId = (items.find(({ id }) => id === chosenId) ?? items[0])?.id
  const records = usePollRecords(selectedId ? [selectedId] : [], activeItem)
  const poll = records.pollDataById.get(selectedId ?? '')
  const unheardId = poll && poll.status !== 'STOPPED' && poll.id !== runningId ? poll.id : undefined

  useEffect(() => void (runningId && setChosenId(runningId)), [runningId])
  useEffect(() => {
    const timer = unheardId ? setInterval(() => records.refresh(unheardId), REFRESH_TIME) : undefined
    return () => clearInterval(timer)
  }, [records, unheardId])

  const close = onHide && (
    <IconButton look="p-icon-times" label={lang.elementModal.closeLabel} onClick={() => onHide()} />
  )
  const toggleHistory = (
    <IconButton
      look="p-icon-clock-o"
      label={texts.history}
      aria-expanded={historyExpanded}
      onClick={() => setHistoryExpanded(!historyExpanded)}
    />
  )
  const explain = () => {
    if (history === 'failed') return <TryAgain text={texts.loadError} onClick={loadHistory} />
    if (history && !selectedId) return <EmptyState title={texts.emptyTitle} description={texts.emptyText} />
    const hasFailed = (id: string) => records.failedIds.has(id) || records.goneIds.has(id)
    if (!selectedId || !hasFailed(selectedId)) return <LoadingSpinner />
    return <TryAgain text={texts.loadError} onClick={() => records.require([selectedId])} />
  }
  const actions = (
    <>
      {items.length > 0 && toggleHistory}
      {close}
    </>
  )
  return (
    <div className="ov-poll-results">
      {poll ? (
        <PollResults {...{ poll, look, actions, onAddCard }} onLookChange={setLook} />
      ) : (
        <>
          <header className="ov-poll-results__header">
            <h1 className="ov-grow">{texts.title}</h1>
            {actions}
          </header>
          <div className="ov-poll-results__state">{explain()}</div>
        </>
      )}
      {historyExpanded && items.length > 0 && (
        <PollHistoryList items={items} selectedId={selectedId} onSelect={setChosenId} />
      )}
    </div>
  )
})

/** @public */
export { PollResultsModule as PollHistoryModule }

const school = new PollLookups()

/** Nothing until the first list has come. It is read again whenever a poll starts or stops. */
function useHistory({ sessionTrackerId, lessonId, sectionId, activeItem }: PollResultsModuleProps) {
  const [history, setHistory] = useState<PollRecord[] | 'failed'>()
  const [tries, setTries] = useState(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the last two only ask for another read
  useEffect(() => {
    let isWanted = true
    const read = sessionTrackerId
      ? school.findPollsBySession(sessionTrackerId, true)
      : school.findPollsByLesson(lessonId, sectionId, true)
    read.then(
      (polls) => isWanted && setHistory(polls),
      (reason) => {
        ErrorLog.warn('PollResultsModule -> useHistory', reason)
        if (isWanted) setHistory((known) => known ?? 'failed')
      },
    )
    return () => {
      isWanted = false
    }
  }, [sessionTrackerId, lessonId, sectionId, activeItem?.id, tries])
  const load = useCallback(() => {
    setHistory(undefined)
    setTries((count) => count + 1)
  }, [])
  return [history, load] as const
}
