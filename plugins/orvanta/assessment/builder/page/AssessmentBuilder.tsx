/*
 * Draws the builder from a BuilderPage: a preloader while it loads, then either the failure with a
 * retry or the workplace. The parts are observers that read the page and its store, so they redraw
 * when that state changes. The workplace picks one set of actions, for the local app or for online
 * use, and hands it to the header, the dialogs and the window listeners. Those listeners live as
 * long as the workplace is mounted with the same page.
 */
import './builder.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useEffect, useMemo } from 'react'
import { leaveBuilder } from '#builder/page/leaveBuilder.ts'
import { BrowserInfo } from '#foundation/components/BrowserInfo.ts'
import { DEVICE_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { Preloader } from '#foundation/routing/Preloader.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { shellService } from '../../services/sendRequest.ts'
import { PassagePanel } from '../../views/passages/PassagePanel.tsx'
import { BuilderDialogs } from '../dialogs/BuilderDialogs.tsx'
import { UnsupportedSizeModal } from '../dialogs/UnsupportedSizeModal.tsx'
import { QuestionTree } from '../tree/QuestionTree.tsx'
import { SummaryPanel } from '../tree/SummaryPanel.tsx'
import { BuilderHeader } from './BuilderHeader.tsx'
import type { BuilderPage } from './BuilderPage.ts'
import { fileActions } from './fileActions.ts'
import { type BuilderActions, onlineActions } from './onlineActions.ts'

interface PageProps {
  page: BuilderPage
}

export const AssessmentBuilder = observer(function AssessmentBuilder({ page }: PageProps) {
  // The empty dependency list runs this once for each mount, and what showNotice returns serves as
  // the effect's cleanup.
  useEffect(() => {
    const { isOptimalForDesktop, isDesktop, browserName, BROWSERS } = BrowserInfo
    // Edge draws pages as Chrome does.
    if (isOptimalForDesktop || (isDesktop && browserName === BROWSERS.EDGE)) return
    const text = lang.assessmentBuilder.nonChromeMessage
    return showNotice({ type: 'warning', text, timeout: 0, isAtTop: true })
  }, [])
  // The order matters: while the page loads, neither a failure nor the workplace is shown,
  // whatever failure holds.
  if (page.loading) return <Preloader />
  return page.failure ? <Failure page={page} /> : <Workplace page={page} />
})

const Workplace = observer(function Workplace({ page }: PageProps) {
  // Kept while the page is the same, because the effect below depends on it: a new object at each
  // render would remove and add the window listeners every time.
  const actions = useMemo(() => (page.isLocalApp ? fileActions(page) : onlineActions(page)), [page])
  // The size notice gives way while the exit dialog is open, so that the dialog can be answered on
  // a small screen too.
  const isTooSmall = useMediaQuery(DEVICE_QUERIES.PHONE)
  useEffect(() => watchLeaving(page, actions), [page, actions])
  return (
    <div className="ov-assessment-builder ov-page-frame">
      <BuilderHeader page={page} actions={actions} />
      <div className={clsx('ov-assessment-builder__columns', page.showsPassages && 'mod-passages')}>
        <SummaryPanel page={page} />
        <main className="ov-assessment-builder__questions">
          <QuestionTree page={page} />
        </main>
        {page.showsPassages && <Passages page={page} />}
      </div>
      <BuilderDialogs page={page} actions={actions} />
      <UnsupportedSizeModal isActive={isTooSmall && page.dialog?.kind !== 'exit'} onExit={() => actions.exit()} />
    </div>
  )
})

const Passages = observer(function Passages({ page }: PageProps) {
  // A new assessment passes no id to the panel. A protected question makes the panel read-only;
  // without a current question readOnly is undefined.
  const { store } = page
  return (
    <aside className="ab-passages-panel" aria-label={lang.assessmentPassage.passagePanel.heading}>
      <PassagePanel
        store={page.passages}
        assessmentId={store.isNewAssessment ? undefined : store.assessmentSchema.id}
        currentPassageId={page.currentPassageId}
        readOnly={store.currentQuestion?.record.isProtected}
        onPassageBegin={page.beginPassage}
        onSavePassage={() => page.savePassage()}
        onPassageSelect={(passage) => page.attachPassage(passage)}
        onPassageDelete={(id) => store.replacePassage(id)}
        onClose={() => page.set({ showsPassages: false })}
      />
    </aside>
  )
})

const Failure = observer(function Failure({ page }: PageProps) {
  // Exit chooses its way out here, as the actions are made in Workplace, which isn't mounted after
  // a failure. Retry opens the same page object again.
  const { title, retry } = lang.assessmentBuilder.loadFailure
  return (
    <main className="empty-state vertical-center">
      <span className="p-icon-exclamation" aria-hidden />
      <h1>{title}</h1>
      <p role="alert">{page.failure}</p>
      <div className="ov-row">
        <Button
          text={lang.core.header.exit}
          action={() => (page.isLocalApp ? shellService().exitBuilder(true) : leaveBuilder())}
        />
        <Button buttonType={1} text={retry} action={() => page.open()} />
      </div>
    </main>
  )
})

/** Hears the shell's wish to leave, and the closing of the tab. */
function watchLeaving(page: BuilderPage, actions: BuilderActions): () => void {
  // One signal removes both listeners, so aborting it is all the cleanup that the effect needs.
  const watch = new AbortController()
  const listen = <Name extends keyof WindowEventMap>(name: Name, handle: (event: WindowEventMap[Name]) => void) =>
    window.addEventListener(name, handle, { signal: watch.signal })
  // Counts only in the local app, and only when this window posted the message to itself; the same
  // text from a frame or another window is ignored.
  listen('message', ({ source, data }) => {
    if (page.isLocalApp && source === window && data === 'ovd-exit-builder') actions.exit()
  })
  // Also where the page is loaded afresh for a newer version of one question: others may be unsaved.
  listen('beforeunload', (event) => {
    // The local app, a page that was given up and one with nothing unsaved all close without a
    // question.
    if (page.isLocalApp || page.isGivenUp || !page.hasUnsavedWork) return
    // Makes the browser ask for confirmation. The unload is handled at once, before the answer is
    // known, as there may be no later chance.
    event.preventDefault()
    page.handleUnload()
  })
  return () => watch.abort()
}
