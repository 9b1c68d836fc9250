import { host } from '../host.ts'
import { Lesson } from './Lesson.ts'
import { mapImmediateToTimers } from './mapImmediateToTimers.ts'
import { Overrides } from './Overrides.ts'

mapImmediateToTimers()
const desktop = Lesson('session')
Overrides()
desktop.hideResultsViewer = () => host.send('results-viewer-hide', {})

/** The class session runs in this page: whoever closes its window only hides it. */
addEventListener('beforeunload', (event) => {
  desktop.hideResultsViewer?.()
  const { forceQuit, changingUrl } = host.flags
  if (!forceQuit && !changingUrl) event.preventDefault()
})
