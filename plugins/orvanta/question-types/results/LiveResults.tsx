/*
 * Connects a presenter session to a live `ResultsStore`. The session's token decides which store
 * is in use, its events feed that store, and `AssessmentResultsViewer` draws it.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useMemo, useState } from 'react'
import type { PresenterSessionManager } from '#presenter/session/manager/PresenterSessionManager.ts'
import { AssessmentResultsViewer } from './AssessmentResultsViewer.tsx'
import { ResultsStore } from './ResultsStore.ts'

/** The results of the session's assessment, as they come. They stay when it has ended. */
export const LiveResults = observer(function LiveResults({
  presenterSessionManager: manager,
  assessmentToken,
}: {
  presenterSessionManager: PresenterSessionManager
  /** Counts while none runs. */
  assessmentToken?: string
}) {
  const running = manager.state.sessionActivity?.assessmentToken ?? manager.state.assessmentToken
  const [token, setToken] = useState(running ?? assessmentToken ?? '')
  // Set while rendering, so React starts again with the new token before it draws the viewer. When
  // nothing runs, `running` is undefined and the last token stays, which keeps the results on
  // screen.
  if (running && running !== token) setToken(running)
  const store = useMemo(() => new ResultsStore(token, true), [token])
  useEffect(() => {
    // The session may send responses and places of another assessment, and these must not get into
    // this store.
    const isOwn = (data: { assessmentToken?: string }) => data.assessmentToken === store.assessmentToken
    // The return value of `listen` serves as the cleanup, so a new store doesn't leave the old one
    // listening.
    return manager.listen({
      onStudentResponse: (response) => isOwn(response) && store.updateStudentResponse(response),
      onCurrentQuestion: (place) => isOwn(place) && store.onSetCurrentQuestion(place),
      onStudentDidFinish: store.onStudentDidFinish,
      onUsersUpdated: store.follow,
    })
  }, [manager, store])
  useEffect(() => {
    // Reads once more when the assessment has ended. A store that has loaded nothing yet is left
    // to the viewer's first `follow`.
    if (!running && store.entity) void store.load()
  }, [running, store])
  return <AssessmentResultsViewer store={store} />
})

export default LiveResults
