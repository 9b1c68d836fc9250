const TEXT_HOLDERS = ['INPUT', 'TEXTAREA', 'DIV', 'SPAN']

/** Some hosts go back a page on Backspace, and unsaved work would be lost; it only works where text can be edited. */
export const BackspaceGuard = {
  /** After the page's own shortcuts, which leave prevented keys alone. More than once is as good as once. */
  start: () => window.addEventListener('keydown', guard),
}

function guard(event: KeyboardEvent): void {
  if (event.key !== 'Backspace') return
  const target = event.target as HTMLInputElement
  const isEditable =
    TEXT_HOLDERS.includes(target.tagName.toUpperCase()) &&
    !target.readOnly &&
    !target.disabled &&
    target.contentEditable !== 'false'
  if (!isEditable) event.preventDefault()
}
