/*
 * Draws the modes as a row of toggle buttons and reports the id of the pressed one. No state is
 * kept here: the tab whose id equals `activeMode` is marked, so a choice shows only once the owner
 * passes it back.
 */
import clsx from 'clsx'

export interface FormulaMode {
  id: string
  label: string
}

interface FormulaModeTabsProps {
  modes: FormulaMode[]
  activeMode: string
  onModeSwitch: (mode: string) => void
}

export function FormulaModeTabs({ modes, activeMode, onModeSwitch }: FormulaModeTabsProps) {
  return (
    <div className="formula-editor__navigation-tabs">
      {modes.map(({ id, label }) => (
        <FormulaModeTab key={id} text={label} active={id === activeMode} onClick={() => onModeSwitch(id)} />
      ))}
    </div>
  )
}

/**
 * Cancelling mouse down keeps the focus in the formula field while the mode is switched. The
 * active tab can be pressed too, and reports its id again.
 */
export function FormulaModeTab({ text, active, onClick }: { text: string; active: boolean; onClick: () => void }) {
  return (
    <button
      type="button"
      className={clsx('formula-editor__navigation-tabs__button', active && 'active')}
      aria-pressed={active}
      onMouseDown={(event) => event.preventDefault()}
      onClick={onClick}
    >
      {text}
    </button>
  )
}
