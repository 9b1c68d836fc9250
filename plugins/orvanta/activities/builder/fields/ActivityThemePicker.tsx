/*
 * Lets somebody choose a game's colour and where its background comes from, with a preview above.
 * The component holds no state: choices go out through the callbacks and come back as props.
 * Choosing a source that has no picture yet also asks the owner for one through onRequest.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { ThemeMode } from '../../document/LearningActivity.ts'
import { getMarketplaceActivityBackgroundUrl } from '../../document/pictureAddresses.ts'
import type { PictureKind } from '../forms/DatasetConfig.ts'
import { ModeField } from './ModeField.tsx'
import { ThemeField } from './ThemeField.tsx'

export interface ActivityThemePickerProps {
  theme: string
  mode: ThemeMode
  customBackground?: string | null
  libraryBackground?: string | null
  /**
   * Disables the picture button, so no second request starts there meanwhile.
   */
  pickingImage?: boolean
  onThemeChange: (theme: string) => void
  onModeChange: (mode: ThemeMode) => void
  onRequest: (kind: PictureKind) => void
}

/**
 * Also the order in which the choices are shown.
 */
const MODES: ThemeMode[] = ['THEME', 'LIBRARY', 'CUSTOM']

/** The look of a game: its colour and its background. */
export function ActivityThemePicker(props: ActivityThemePickerProps) {
  const { theme, mode, customBackground, libraryBackground, pickingImage, onThemeChange, onModeChange } = props
  const texts = lang.activity.builder.templates.theme
  // What each mode would show; an empty value means that a picture must still be chosen.
  const pictures = { THEME: theme, LIBRARY: libraryBackground, CUSTOM: customBackground }
  const request = (wanted: ThemeMode) => props.onRequest(wanted === 'CUSTOM' ? 'IMAGE' : 'ACTIVITY_LIBRARY')

  const handleModeChange = (chosen: ThemeMode) => {
    onModeChange(chosen)
    // An own picture always goes with blue.
    if (chosen === 'CUSTOM') onThemeChange('BLUE')
    // Choosing LIBRARY without a library picture requests 'ACTIVITY_LIBRARY' at once; with one,
    // the earlier picture is simply used again.
    if (!pictures[chosen]) request(chosen)
  }
  // Until the chosen mode has its picture, the preview shows the theme's own background.
  const blob = { themeMode: pictures[mode] ? mode : 'THEME', libraryBackground }
  return (
    <section className="ov-theme-picker">
      <img
        className="ov-theme-picker__preview"
        src={getMarketplaceActivityBackgroundUrl(theme, blob, customBackground)}
        alt=""
      />
      <ModeField
        title={texts.background}
        data={MODES.map((value) => ({ value, text: texts.modes[value] }))}
        value={mode}
        onChange={handleModeChange}
      />
      {mode !== 'THEME' && (
        <Button icon="p-icon-photo" text={texts.choosePicture} disabled={pickingImage} action={() => request(mode)} />
      )}
      {mode !== 'CUSTOM' && <ThemeField value={theme} onChange={onThemeChange} />}
    </section>
  )
}
