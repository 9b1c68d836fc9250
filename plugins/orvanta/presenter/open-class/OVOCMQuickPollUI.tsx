import { Suspense, useState } from 'react'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import type { PollViews } from '../pollViews.ts'
import { showSessionFailure } from '../session/sessionFailures.ts'
import { SlideOver } from './blocks/SlideOver.tsx'

/** Starts a poll without a lesson. Two of the kinds ask for their options first. */
export function OVOCMQuickPollUI({ views }: { views: Required<PollViews>['quickPoll'] }) {
  const { Options, MultipleChoiceConfig, LikertConfig } = views
  const [configured, setConfigured] = useState<string>()
  const [isLoading, setIsLoading] = useState(false)
  const start = async (pollType: string, pollOptions?: unknown) => {
    setIsLoading(true)
    await views.start({ pollType, pollOptions }).catch(showSessionFailure)
    setIsLoading(false)
  }
  const configs = Object.entries({ multiple: MultipleChoiceConfig, scale: LikertConfig })
  const handleOptionClick = (kind: string) =>
    configs.some(([one]) => one === kind) ? setConfigured(kind) : start(kind)
  return (
    <section className="ov-ocm-quick-poll-ui">
      <Suspense fallback={<LoadingSpinner />}>
        <div inert={configured !== undefined || isLoading}>
          <Options onPollOptionClick={handleOptionClick} />
        </div>
        {configs.map(([kind, Config]) => (
          <SlideOver key={kind} isShown={configured === kind}>
            <Config onBackClick={() => setConfigured(undefined)} onStartPollClick={(option) => start(kind, option)} />
          </SlideOver>
        ))}
      </Suspense>
      {isLoading && (
        <div className="ov-ocm-quick-poll-ui__loading">
          <LoadingSpinner />
        </div>
      )}
    </section>
  )
}
