/*
 * Takes the pictures of the open windows first, then renders the choice and only then shows this
 * window over the desktop. Picking and giving up emit the same event; giving up sends it without a
 * source.
 */
import { createRoot } from 'react-dom/client'
import type { CaptureSource } from '#host/main/types.ts'
import '../../styles/shell.css'
import './snapshotWindow.css'
import '../../utils/clicker.ts'
import '../../utils/watchKeysAndPresses.ts'
import '../../utils/pageLanguage.ts'
import { logService } from '#common/LogService.ts'
import { host } from '../../host.ts'
import { capture } from '../../services/captures/capture.ts'
import { showOverDesktop } from '../showOverDesktop.ts'
import { SnapshotSource } from './SnapshotSource.tsx'

const choose = (source?: CaptureSource) => host.windows.events.emit('source-choice-answer', { source })

// This window would cover the others, so it shows itself when their pictures are taken.
const sources = await capture.windows({ width: 250, height: 250 }).catch((error) => {
  // With an empty list the page still renders, says that there is no window and can be cancelled.
  logService.error('renderer-process/windows/snapshotWindow', error)
  return []
})
createRoot(document.getElementById('root')!).render(
  <SnapshotSource sources={sources} onSelect={choose} onCancel={() => choose()} />,
)
showOverDesktop(() => choose())
