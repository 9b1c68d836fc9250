/*
 * Leads from the choice of a picture and a kind of poll to the start of the poll in the session
 * window. Without a network or a session token, another panel takes its place. Kinds with options
 * go through a `step` first, while the others start at once. The `cover` state is separate from it
 * and says which picture chooser lies on top. While a request runs or the session reports an
 * activity, a loading sign replaces the controls.
 */
import './poll.css'
import { useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import type { PollKind, ScaleKind } from '#presenter/polls/service/pollKinds.ts'
import { Loading } from '../../components/overlays/Loading.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { Transition } from '../../components/Transition.tsx'
import { SessionWindow } from '../../windows/session/SessionWindow.ts'
import { useSessionRequest } from '../../windows/session/useSessionRequest.ts'
import { ClassPanel } from '../class/ClassPanel.tsx'
import { OfflinePanel } from '../class/OfflinePanel.tsx'
import type { PollPanelProps } from '../panelProps.ts'
import { AttachDialog, CardChooser, FilmstripPicker } from './CardChooser.tsx'
import { PollUtils } from './PollUtils.ts'
import { BLANK_CHOICE, CARD_TYPE, type CardChoice, prepareCard } from './pollCard.ts'
import { OptionCountList, PollTypeList, ScaleList } from './pollLists.tsx'

/** Puts a quick question to the class, with a picture or the current card if the teacher likes. */
export function PollPanel(props: PollPanelProps) {
  const { sessionState, isOnline, isRestoring, activeCard, onRequestActiveCard, onPollStarted, onUnsupportedCard } =
    props
  const texts = i18n.components.panels.Poll
  const [step, setStep] = useState<'multiple' | 'scale'>()
  const [cover, setCover] = useState<'attach' | 'filmstrip'>()
  const [choice, setChoice] = useState(BLANK_CHOICE)
  // This and the scale are kept here and not in the lists, so a teacher who goes back from a step
  // and opens it again finds the last value.
  const [optionCount, setOptionCount] = useState(2)
  const [scale, setScale] = useState<ScaleKind>('agreement')
  const { running: activityStarting, failure, run } = useSessionRequest()
  // Only a definite false counts as offline; undefined means that it isn't known yet. This return
  // and the next must stay below the hooks, since React needs the same hooks in the same order at
  // each render.
  if (isOnline === false) return <OfflinePanel title={texts.title} reason={texts.noNetwork} />
  if (!sessionState?.sessionToken) return <ClassPanel title={texts.title} {...{ isOnline, isRestoring }} />

  // The option is a number for 'multiple', such as start('multiple', 4), and a scale's name for
  // 'scale'. Kinds that start straight from the list pass none.
  const start = (kind: PollKind, option?: number | ScaleKind) =>
    run(kind, async () => {
      // The title and the back button follow `step` even while the loading sign is shown, so it is
      // cleared before the waiting begins.
      setStep(undefined)
      const prepared = await prepareCard(choice, onRequestActiveCard)
      // Without a prepared card no poll starts, and onPollStarted isn't called.
      if (!prepared) return onUnsupportedCard?.()
      await SessionWindow.startPoll(kind, option, prepared.card, prepared.index)
      return onPollStarted?.()
    })
  // Also closes whichever chooser is open, so the dialog, the filmstrip and the remove button can
  // share it.
  const choose = (chosen: CardChoice) => {
    setChoice(chosen)
    setCover(undefined)
  }
  const { sessionActivity } = sessionState
  // The request covers the time until startPoll settles, the session's status the time for which
  // an activity is reported. Until there is a status, the loading sign has no text.
  const isBusy = Boolean(activityStarting || sessionActivity?.status)
  const titles = { multiple: texts.multipleHowManyChoices, scale: texts.likertScaleOptionsTitle }
  const steps = {
    multiple: (
      <OptionCountList value={optionCount} onChange={setOptionCount} onStart={() => start('multiple', optionCount)} />
    ),
    scale: <ScaleList value={scale} onChange={setScale} onStart={() => start('scale', scale)} />,
  }
  return (
    <div className="panel-stack">
      <Panel
        title={step ? titles[step] : texts.title}
        panelSize={PollPanel.panelSize}
        buttons={step && [{ icon: 'angle-left', action: () => setStep(undefined) }]}
        alertMessage={failure}
        alertType="error"
        alertDismissible
      >
        {isBusy && (
          <Loading
            text={
              sessionActivity?.status && texts.pollInProgress[sessionActivity.assessmentToken ? 'assessment' : 'title']
            }
          />
        )}
        {!isBusy && step && steps[step]}
        {!isBusy && !step && (
          <>
            <CardChooser choice={choice} onRemove={() => choose(BLANK_CHOICE)} onAttach={() => setCover('attach')} />
            <PollTypeList
              onChoose={(kind) => (kind === 'multiple' || kind === 'scale' ? setStep(kind) : start(kind))}
            />
          </>
        )}
      </Panel>
      {cover === 'attach' && (
        <AttachDialog
          hasLessonCard={PollUtils.isCardShareable(activeCard)}
          onChoose={choose}
          onFilmstrip={() => setCover('filmstrip')}
          onCancel={() => setCover(undefined)}
        />
      )}
      <Transition name="slide" covers>
        {cover === 'filmstrip' && (
          <FilmstripPicker
            onChoose={(thumb) => choose({ type: CARD_TYPE.IMAGE, thumb })}
            onBack={() => choose(BLANK_CHOICE)}
          />
        )}
      </Transition>
    </div>
  )
}
PollPanel.panelSize = 'large' as const
