/*
 * Joins the formula field with its keypad, the choice of mode and the buttons to cancel or insert.
 * A pressed key calls the field directly through a ref, and edits come back by `onChange`. The
 * owner has to keep that text, since `onInsert` carries none. Enter in the field does the same as
 * the submit button.
 */
import './formula.css'
import { type ReactNode, type RefObject, useCallback, useRef, useState } from 'react'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '../../elements/buttons/Button.tsx'
import { DropdownList } from '../../elements/choices/DropdownList.tsx'
import { ModalWindowFooter } from '../../modals/ModalWindow.tsx'
import { FORMULA_EDITOR_MODE } from './FORMULA_KEYS.ts'
import { FormulaKeypad, type FormulaKeypadProps, Key } from './FormulaKeypad.tsx'
import { type FormulaMode, FormulaModeTabs } from './FormulaModeTabs.tsx'
import { MathFieldEditor } from './MathFieldEditor.tsx'

interface FormulaPadProps extends Pick<FormulaKeypadProps, 'caps' | 'onCapsToggle'> {
  /** What the field starts with. */
  latex: string
  /**
   * For an owner that calls the field itself, as `EquationEditorWindow` does.
   */
  fieldRef?: RefObject<MathFieldEditor | null>
  onChange: (latex: string) => void
  onCancel: () => void
  onInsert: () => void
  /** Shown below the field. */
  children?: ReactNode
}

/**
 * Each `key` names both the label's text and the keystroke sent to the field. `as const` keeps the
 * names literal, so the compiler can check them in both places.
 */
const CURSOR_KEYS = [
  { key: 'left', icon: 'p-icon-arrow-left' },
  { key: 'right', icon: 'p-icon-arrow-right' },
  { key: 'backspace', icon: 'p-icon-backspace' },
] as const

/** What both formula dialogs hold: the modes, the keypad, the field and the two answers. */
export function FormulaPad({ latex, fieldRef, onChange, onCancel, onInsert, children, ...caps }: FormulaPadProps) {
  // Created even if `fieldRef` is given, because hooks must run in every render.
  const ownRef = useRef<MathFieldEditor>(null)
  const field = fieldRef ?? ownRef
  // Holds the value, such as 'Greek Symbols', not the name GREEK_SYMBOLS: the value is what
  // `FORMULA_KEYS` is looked up by.
  const [mode, setMode] = useState<string>(FORMULA_EDITOR_MODE.NUMBERS)
  // Narrower windows get a dropdown list in place of the tabs. Both set the same state, so the
  // mode survives a change of width.
  const hasTabs = useMediaQuery('(min-width: 960px)')
  // Stays the same function while the ref object does, so the memoised keypad isn't redrawn just
  // because the pad is. The field is looked up at each press, and without one the press does
  // nothing.
  const handleAddContent = useCallback((math: string) => field.current?.insertMath(math), [field])
  const texts = lang.elementFormulaEditor
  // The name finds the translated label and the value becomes the id: GREEK_SYMBOLS gives the id
  // 'Greek Symbols' with the label `texts.GREEK_SYMBOLS`.
  const modes = Object.entries(FORMULA_EDITOR_MODE).map(([key, id]) => ({
    id,
    label: texts[key as keyof typeof FORMULA_EDITOR_MODE],
  }))
  return (
    <>
      <div className="formula-editor__body">
        {hasTabs ? (
          <FormulaModeTabs modes={modes} activeMode={mode} onModeSwitch={setMode} />
        ) : (
          <DropdownList
            className="formula-editor__modes"
            aria-label={lang.elementEditor.keys.keypad}
            data={modes}
            textField="label"
            valueField="id"
            value={mode}
            onChange={(chosen) => setMode((chosen as FormulaMode).id)}
          />
        )}
        <FormulaKeypad activeMode={mode} onAddContent={handleAddContent} {...caps} />
        <div className="formula-editor__input" dir="ltr">
          <MathFieldEditor ref={field} latex={latex} autoFocus onChange={onChange} onEnter={onInsert} />
          {CURSOR_KEYS.map(({ key, icon }) => (
            <Key key={key} label={lang.elementEditor.keys[key]} onPress={() => field.current?.keystroke(key)}>
              <span className={icon} />
            </Key>
          ))}
        </div>
        {children}
      </div>
      <ModalWindowFooter>
        <Button text={texts.cancelBtn} action={onCancel} />
        <Button buttonType={1} text={texts.submitBtn} action={onInsert} />
      </ModalWindowFooter>
    </>
  )
}
