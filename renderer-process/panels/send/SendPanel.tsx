/*
 * Sends a card to the class or to a chosen part of it while a session runs; without a session or a
 * connection the class panel stands in its place. A click on a source leads to `findCard`, which
 * makes a card from a picture or fetches the lesson's own, and then to `SessionWindow.shareCard`
 * with the chosen recipient. `run` covers the whole way, so the source counts as running until the
 * card is shared. No card means that nothing is sent and no mark appears.
 */
import { useEffect, useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import type { Card } from '#common/shell/messages.ts'
import { CaptureSelection, type CaptureSourceName } from '../../components/CaptureSelection.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { snapshotServices } from '../../services/captures/snapshotServices.ts'
import { GivenUp } from '../../windows/askInWindow.ts'
import { SessionWindow } from '../../windows/session/SessionWindow.ts'
import { useSessionRequest } from '../../windows/session/useSessionRequest.ts'
import { ClassPanel } from '../class/ClassPanel.tsx'
import type { SendPanelProps } from '../panelProps.ts'
import { PollUtils } from '../poll/PollUtils.ts'
import { ClassGroup, listRecipients } from './ClassGroup.tsx'

/**
 * In milliseconds.
 */
const MARK_TIME = 2000

type Source = 'card' | keyof typeof snapshotServices

/** Sends the students the current card, or a picture of the screen or a part of it. */
export function SendPanel(props: SendPanelProps) {
  const {
    sessionState,
    isOnline,
    isRestoring,
    activeCard,
    onRequestActiveCard,
    onClassSessionStart,
    onUnsupportedCard,
  } = props
  const texts = i18n.components.panels.Send
  // An empty session yields just the entry for all students, so the first one is there and is the
  // default.
  const [recipient, setRecipient] = useState(() => listRecipients({})[0]!)
  const [sent, setSent] = useState<Source>()
  const { running, failure, run } = useSessionRequest<Source>()
  useEffect(() => {
    // The cleanup stops the timer when the mark changes or the panel goes, so an old timer can't
    // remove a newer mark. `clearTimeout` ignores undefined.
    const timer = sent && setTimeout(() => setSent(undefined), MARK_TIME)
    return () => clearTimeout(timer)
  }, [sent])
  // Must stay below the hooks: React needs the same hooks in the same order at each render, also
  // when the session begins or ends.
  if (isOnline === false || !sessionState?.sessionToken)
    return <ClassPanel title={texts.title} {...{ isOnline, isRestoring }} />

  /** Nothing when the teacher gives up, or when the card can't leave this computer. */
  const findCard = async (source: Source): Promise<Card | undefined> => {
    if (source !== 'card') {
      // Giving up is turned into a result without a picture; other errors go on to `run`.
      const picture = await snapshotServices[source]
        .capture()
        .catch((error) => (error instanceof GivenUp ? '' : Promise.reject(error)))
      return picture ? PollUtils.createPictureCard(picture) : undefined
    }
    // Without a callback or an answer `card` is undefined.
    const { card } = (await onRequestActiveCard?.()) ?? {}
    if (PollUtils.isCardShareable(card)) return PollUtils.convertLocalImagesToBase64(card)
    onUnsupportedCard?.()
    return undefined
  }
  const handleSourceDidSelect = (name: CaptureSourceName) => {
    if (name === 'audio') return
    // The lesson's card is called 'card' from here on, which makes the props below `cardStart` and
    // `cardSent`.
    const source = name === 'lesson-card' ? 'card' : name
    void run(source, async () => {
      // Sending the same source twice would otherwise set an equal value, and the effect would not
      // start its timer again.
      setSent(undefined)
      const card = await findCard(source)
      if (!card) return
      // The recipient is the one chosen at the click; a change in the dropdown during the capture
      // does not redirect this card.
      await SessionWindow.shareCard(card, recipient.groups, recipient.users)
      setSent(source)
    })
  }
  return (
    <Panel
      title={texts.title}
      panelSize={SendPanel.panelSize}
      alertMessage={failure}
      alertType="error"
      alertDismissible
    >
      <PanelSection title={texts.sendTo}>
        <ClassGroup
          sessionState={sessionState}
          recipient={recipient}
          onRecipientChange={setRecipient}
          onClick={onClassSessionStart}
        />
      </PanelSection>
      <PanelSection title={texts.choose}>
        <CaptureSelection
          showCardOption={Boolean(activeCard)}
          {...(running && { [`${running}Start`]: true })}
          {...(sent && { [`${sent}Sent`]: true })}
          onClick={handleSourceDidSelect}
        />
      </PanelSection>
      <p role="status" className="send-status">
        {sent && texts.sent}
      </p>
    </Panel>
  )
}
SendPanel.panelSize = 'large' as const
