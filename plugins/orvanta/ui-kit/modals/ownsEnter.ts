/** Enter on a button or in a text of several lines has a meaning there, and is no answer to the dialog. */
export const ownsEnter = (target: EventTarget): boolean =>
  (target as Element).closest('button, a, textarea, [contenteditable="true"]') !== null
