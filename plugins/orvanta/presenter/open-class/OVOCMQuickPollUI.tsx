/*
 * Offers the kinds of quick poll and starts the one that is pressed. A kind found in configs first
 * slides its own panel over the list, and that panel calls the same start function with the chosen
 * option; other kinds start at once. The list is inert while a panel is open or a poll is
 * starting.
 */
import { useState } from 'react'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import {
  OVOCMLikertConfigPanel,
  OVOCMMultipleChoiceConfigPanel,
  OVOCMQuickPollOptionsPanel,
} from '../polls/choose/openClassPanels.tsx'
import { showSessionFailure } from '../session/sessionFailures.ts'
import { SlideOver } from './blocks/SlideOver.tsx'

/** Starts a poll without a lesson. Two of the kinds ask for their options first. */
export function OVOCMQuickPollUI() {
  const [configured, setConfigured] = useState<string>()
  const [isLoading, setIsLoading] = useState(false)
  const start = async (pollType: string, pollOptions?: unknown) => {
    setIsLoading(true)
    // The import is part of the chain, so code that fails to load is reported like a start that
    // fails. Because the failure is caught here, the next line still runs and takes the spinner
    // away.
    await import('../polls/service/startQuickPoll.ts')
      .then(({ startQuickPoll }) => startQuickPoll({ pollType, pollOptions }))
      .catch(showSessionFailure)
    setIsLoading(false)
  }
  const configs = Object.entries({ multiple: OVOCMMultipleChoiceConfigPanel, scale: OVOCMLikertConfigPanel })
  const handleOptionClick = (kind: string) =>
    configs.some(([one]) => one === kind) ? setConfigured(kind) : start(kind)
  return (
    <section className="ov-ocm-quick-poll-ui">
      <div inert={configured !== undefined || isLoading}>
        <OVOCMQuickPollOptionsPanel onPollOptionClick={handleOptionClick} />
      </div>
      {configs.map(([kind, Config]) => (
        <SlideOver key={kind} isShown={configured === kind}>
          <Config
            onBackClick={() => setConfigured(undefined)}
            onStartPollClick={(option: unknown) => start(kind, option)}
          />
        </SlideOver>
      ))}
      {isLoading && (
        <div className="ov-ocm-quick-poll-ui__loading">
          <LoadingSpinner />
        </div>
      )}
    </section>
  )
}
