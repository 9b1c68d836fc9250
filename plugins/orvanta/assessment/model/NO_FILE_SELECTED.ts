/** What the shell's `getAttachment` rejects with when its dialog is dismissed. */
export const NO_FILE_SELECTED = 'No file was selected'
