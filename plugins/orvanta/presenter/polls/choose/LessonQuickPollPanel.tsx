/*
 * Chooses a poll in one or two steps and hands it to onStartPoll. A multiple choice or a scale
 * first opens a step with its settings, while the other kinds start at once; both ways end in the
 * same function. The count and the scale are kept here rather than in their step, so they survive
 * going back to the list. While the owner reports isLoading, header and step are inert, and a
 * failure is shown only when that is over.
 */
import clsx from 'clsx'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { currentPlace } from '#ui-kit/focus/keepFocus.ts'
import { OVOCMHeaderAction } from '../../open-class/blocks/actions.tsx'
import { OPTION_COUNT, type PollKind, type ScaleKind } from '../service/pollKinds.ts'
import { listLetters } from '../service/pollOptions.ts'
import { PollOptionConfigBase } from './PollOptionConfigLayout.tsx'
import { OptionCountChoice, OVOCMQuickPollOptions, ScaleChoice } from './pollControls.tsx'

/**
 * The values for scale and multiple are poll kinds as well. A clicked kind can thus be the next
 * step, and the step in turn the kind that is started.
 */
export const POLL_PANEL_VIEW = { POLL_TYPES: '', POLL_SCALE: 'scale', POLL_MULTIPLE: 'multiple' } as const

const { POLL_TYPES, POLL_SCALE, POLL_MULTIPLE } = POLL_PANEL_VIEW

export interface PollDescriptor {
  pollType: PollKind
  /**
   * The number of options for a multiple choice, the kind of scale for a scale. The other kinds
   * have nothing to set.
   */
  pollOptions: ScaleKind | number | ''
}

export interface QuickPollPanelProps {
  wrapperCls?: string
  title?: string
  /** The owner is starting the poll. */
  isLoading?: boolean
  /** Why the last start has failed. */
  failure?: string
  /** Going back from the list of kinds closes the panel. */
  showTopLevelBack?: boolean
  /** The number of options that a multiple choice is offered with. */
  firstCount?: number
  /**
   * The result isn't awaited. How the start goes comes back through isLoading and failure.
   */
  onStartPoll?: (poll: PollDescriptor) => unknown
  onClose?: () => unknown
}

/** Chooses a poll in the presenter: from the connection panel, the tool bar or a bubble. Its owner starts it. */
export function LessonQuickPollPanel(props: QuickPollPanelProps) {
  const { wrapperCls, title, isLoading, failure, showTopLevelBack, firstCount = 3, onStartPoll, onClose } = props
  const [show, setShow] = useState<(typeof POLL_PANEL_VIEW)[keyof typeof POLL_PANEL_VIEW]>(POLL_TYPES)
  // The prop counts only when the panel mounts; a later change of it leaves the teacher's choice
  // alone.
  const [multipleCount, setMultipleCount] = useState(firstCount)
  const [scaleType, setScaleType] = useState<ScaleKind>('agreement')
  const { pollTypes, startMultiple, startScale, startPoll, startQuickPoll } = lang.lessonQuickPoll.lessonQuickPollPanel

  const start = (pollType: PollKind) => {
    // Has entries for two kinds only. With a count of 4, 'multiple' is sent with 4 and 'scale'
    // with 'agreement' unless another was chosen, while 'text' finds no entry and gets the
    // fallback.
    const options: Partial<Record<PollKind, ScaleKind | number>> = { multiple: multipleCount, scale: scaleType }
    onStartPoll?.({ pollType, pollOptions: options[pollType] ?? '' })
  }
  // The comparison also narrows the kind to the two that setShow accepts as a step.
  const handleKindDidClick = (kind: PollKind) =>
    kind === POLL_SCALE || kind === POLL_MULTIPLE ? setShow(kind) : start(kind)
  // Goes back one step at a time: from settings to the list, and from the list to the owner, which
  // may have given no handler.
  const handleBack = () => (show === POLL_TYPES ? onClose?.() : setShow(POLL_TYPES))

  const labels = {
    creative: { text: pollTypes.creative },
    'word-seed': { text: pollTypes.wordSeed },
    'true-false': { text: pollTypes.trueFalse },
    'yes-no-other': { text: pollTypes.yesNo },
    multiple: { text: pollTypes.multiple },
    scale: { text: pollTypes.scale },
    text: { text: pollTypes.text },
    number: { text: pollTypes.number },
  }
  // As the students and the bars will name them.
  const counts = listLetters()
    .slice(0, OPTION_COUNT.most)
    .map((text) => ({ text }))
  // Labels are handed over as a plain list, so their order has to be the one in which ScaleChoice
  // offers its scales.
  const scales = ([1, 2, 3] as const).map((type) => ({ text: startScale[`type${type}`] }))
  // Falls to the multiple choice for the list of kinds too, where neither its title nor its
  // instructions are read.
  const step = show === POLL_SCALE ? startScale : startMultiple
  return (
    <section className={clsx('ov-quick-poll-panel', wrapperCls)} aria-busy={isLoading}>
      <header className="ov-quick-poll-panel__header" inert={isLoading}>
        {(show !== POLL_TYPES || showTopLevelBack) && (
          <OVOCMHeaderAction
            iconCls="p-icon-chevron-left"
            ariaLabel={lang.presenter.pollresults.back}
            onClick={handleBack}
          />
        )}
        <h2>{show === POLL_TYPES ? title || startQuickPoll : step.title}</h2>
      </header>
      {failure && !isLoading && (
        <p role="alert" className="alert alert-danger">
          {failure}
        </p>
      )}
      <div key={show} ref={takeLostFocus} tabIndex={-1} inert={isLoading}>
        {show === POLL_TYPES ? (
          <OVOCMQuickPollOptions labels={labels} onPollOptionClick={handleKindDidClick} />
        ) : (
          <PollOptionConfigBase
            MessageUI={<p>{step.instructions}</p>}
            OptionsUI={
              show === POLL_SCALE ? (
                <ScaleChoice labels={scales} value={scaleType} onChange={setScaleType} />
              ) : (
                <OptionCountChoice labels={counts} value={multipleCount} onChange={setMultipleCount} />
              )
            }
            startText={startPoll}
            onStartPollClick={() => start(show)}
          />
        )}
      </div>
      {isLoading && <LoadingSpinner wrapperCls="ov-quick-poll-panel__loading" />}
    </section>
  )
}

/** The button that was clicked is gone with its step, and Escape is heard only where the focus is. */
function takeLostFocus(step: HTMLElement | null): void {
  // React calls this ref with the element when it mounts and with null when it goes. As the
  // element has the step for its key, each change of step mounts a new one, and as the function
  // stays the same, other renders don't call it. A focus that is still somewhere is left there.
  if (!currentPlace()) step?.focus({ preventScroll: true })
}

/** @public */
export { LessonQuickPollPanel as LessonConnectionQuickPollPanel }

export default LessonQuickPollPanel
