import { createRoot } from 'react-dom/client'
import '../../styles/shell.css'
import './areaWindow.css'
import '../../utils/pageLanguage.ts'
import { capture } from '../../services/captures/capture.ts'
import { showOverDesktop } from '../showOverDesktop.ts'
import { AreaSource } from './AreaSource.tsx'

const cancel = () => void capture.answer({})

createRoot(document.getElementById('root')!).render(
  <AreaSource onSelect={(crop) => capture.answer({ crop })} onCancel={cancel} />,
)
showOverDesktop(cancel)
