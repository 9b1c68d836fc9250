/*
 * Puts the stroke settings, fixed to the eraser's mode, above a button that clears the ink. Both
 * effects are the caller's: a changed setting first calls `onTakeInHand` with the eraser's mode,
 * while the button calls just `onClear` and leaves the tool in hand alone.
 */
import { lang } from '#foundation/locale/lang.ts'
import { PEN_MODE } from '#lesson/stage/ink/PenState.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { type SettingsProps, StrokeSettings } from './StrokeSettings.tsx'

export function EraserSettings({ onTakeInHand, onClear }: SettingsProps & { onClear: () => void }) {
  const { eraserWidth, eraserStyle, clearAnnotations } = lang.lessonTools.toolEraser
  return (
    <>
      <StrokeSettings
        penMode={PEN_MODE.ERASER}
        widthTitle={eraserWidth}
        styleTitle={eraserStyle}
        onTakeInHand={onTakeInHand}
      />
      <div className="ov-tool-dropdown__footer">
        <Button buttonType={3} mod="full" icon="p-icon-wipe-it" text={clearAnnotations} action={onClear} />
      </div>
    </>
  )
}
