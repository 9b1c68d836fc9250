/**
 * A labelled checkbox without state of its own: the parent passes the tick and receives each
 * change.
 */
export function RememberMe({
  text,
  isChecked,
  onDidChange,
}: {
  text: string
  isChecked: boolean
  onDidChange: (isChecked: boolean) => void
}) {
  return (
    <label className="checkbox-column">
      <input type="checkbox" checked={isChecked} onChange={({ target }) => onDidChange(target.checked)} />
      {text}
    </label>
  )
}
