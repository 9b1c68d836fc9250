/*
 * Renders AreaSource and reports its outcome to the window that asked, as an 'area-capture-answer'
 * event.
 */
import { createRoot } from 'react-dom/client'
import '../../styles/shell.css'
import './areaWindow.css'
import '../../utils/pageLanguage.ts'
import { host } from '../../host.ts'
import { showOverDesktop } from '../showOverDesktop.ts'
import { AreaSource } from './AreaSource.tsx'

const { events } = host.windows
/**
 * An answer without a crop is what captureArea turns into GivenUp.
 */
const cancel = () => events.emit('area-capture-answer', {})

createRoot(document.getElementById('root')!).render(
  <AreaSource onSelect={(crop) => events.emit('area-capture-answer', { crop })} onCancel={cancel} />,
)
showOverDesktop(cancel)
