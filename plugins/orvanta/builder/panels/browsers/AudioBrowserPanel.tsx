/*
 * Lets the user choose a sound from the drive by giving DriveBrowserPanel a dialog class and a
 * fixed configuration, along with the caller's callbacks.
 */
import { ResourceSelectDialog } from '#drive/choosers/ResourceSelectDialog.tsx'
import { objectTypesOf } from '#drive/services/componentTypes.ts'
import { DriveBrowserPanel, type DriveChoices } from './DriveBrowserPanel.tsx'

/**
 * Categories are among the contents but not among what can be selected, so only a sound can be the
 * choice.
 */
const SOUNDS = {
  allowUpload: true,
  useContentFilters: false,
  disableUnsupportedTypes: true,
  contentFilters: objectTypesOf('AUDIO', 'CATEGORY'),
  selectableFilters: objectTypesOf('AUDIO'),
}

export default function AudioBrowserPanel(choices: DriveChoices) {
  return <DriveBrowserPanel BrowserPanelClass={ResourceSelectDialog} browserConfig={SOUNDS} {...choices} />
}
