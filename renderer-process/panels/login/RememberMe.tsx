import { i18n } from '../../services/i18n.ts'

export function RememberMe({
  isChecked,
  onDidChange,
}: {
  isChecked: boolean
  onDidChange: (isChecked: boolean) => void
}) {
  return (
    <label className="checkbox-column">
      <input type="checkbox" checked={isChecked} onChange={({ target }) => onDidChange(target.checked)} />
      {i18n.components.panels.Login.form.rememberMe}
    </label>
  )
}
