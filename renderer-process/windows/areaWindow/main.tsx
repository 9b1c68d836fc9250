import { createRoot } from 'react-dom/client'
import './areaWindow.css'
import { host } from '../../host.ts'
import { showOverDesktop } from '../showOverDesktop.ts'
import { AreaSource } from './AreaSource.tsx'

const { events, screen } = host.windows
const cancel = () => events.emit('area-capture-answer', {})
const { bounds, workArea } = screen.primary()
const [left, top] = [workArea.x - bounds.x, workArea.y - bounds.y]

createRoot(document.getElementById('root')!).render(
  <AreaSource
    onSelect={(area) =>
      events.emit('area-capture-answer', { crop: { ...area, left: area.left + left, top: area.top + top } })
    }
    onCancel={cancel}
  />,
)
void showOverDesktop(cancel)
