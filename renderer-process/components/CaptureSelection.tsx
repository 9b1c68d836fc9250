/*
 * Draws the buttons for choosing a capture's source and hands the chosen name to onClick. Audio
 * gets a form with a single button; image and video share a row built from a list of sources.
 * Nothing is remembered here: what is busy or done comes in as props, so the caller must set and
 * clear the flags.
 */
import { i18n } from '#common/shell/i18n.ts'
import { ShellButton } from './ShellButton.tsx'

export type CaptureType = 'image' | 'video' | 'audio'
export type PictureSource = 'screen' | 'window' | 'area'
export type CaptureSourceName = PictureSource | 'lesson-card' | 'audio'

/** Which captures are under way, and which have just succeeded. */
export type CaptureFlags = Partial<Record<`${PictureSource | 'card'}${'Start' | 'Sent'}`, boolean>>

export interface CaptureSelectionProps extends CaptureFlags {
  captureType?: CaptureType
  /**
   * Marks the button of the same name as loading, just as its Start flag does; '' marks none.
   */
  sourceType?: CaptureSourceName | ''
  showCardOption?: boolean
  disableMicrophone?: boolean
  error?: string
  onClick?: (source: CaptureSourceName) => unknown
}

/** The buttons that say from where something is captured. */
export function CaptureSelection({
  captureType = 'image',
  sourceType = '',
  showCardOption = false,
  disableMicrophone = false,
  error = '',
  onClick,
  ...flags
}: CaptureSelectionProps) {
  const texts = i18n.components.panels.Screenshot
  // Returns early, so the flags, sourceType and showCardOption don't count for audio; `error` in
  // turn is shown only here.
  if (captureType === 'audio') {
    return (
      <form className="capture-selection" onSubmit={(event) => event.preventDefault()}>
        {error && (
          <div className="help-block info active">
            <p>{error}</p>
          </div>
        )}
        <ShellButton
          style="stacked"
          text={texts.audioBtn}
          icon="p-icon-microphone"
          disabled={disableMicrophone}
          action={() => onClick?.('audio')}
        />
      </form>
    )
  }
  // Each name also ends the icon class and begins the flag names: 'window' reads windowStart and
  // windowSent.
  const sources: Array<[source: PictureSource, text: string]> = [
    ['screen', texts.screenBtn],
    ['window', texts.windowBtn],
  ]
  // With 'image' there are three sources, with 'video' the first two.
  if (captureType === 'image') sources.push(['area', texts.areaBtn])
  return (
    <div className="capture-selection">
      {showCardOption && (
        <ShellButton
          style="stacked"
          text={texts.currentCard}
          icon="lesson-card"
          isLoading={flags.cardStart}
          isLoadingSuccess={flags.cardSent}
          disabled={flags.cardStart || flags.cardSent}
          action={() => onClick?.('lesson-card')}
        />
      )}
      {sources.map(([source, text]) => (
        <ShellButton
          key={source}
          style="stacked"
          text={text}
          icon={`p-icon-capture-${source}`}
          isLoading={sourceType === source || flags[`${source}Start`]}
          isLoadingSuccess={flags[`${source}Sent`]}
          action={() => onClick?.(source)}
        />
      ))}
    </div>
  )
}
