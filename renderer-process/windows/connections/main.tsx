/*
 * Starts the page of the connections window: loads the styles and page utilities for their side
 * effects, marks the body for right-to-left languages, then renders Connections.
 */
import { createRoot } from 'react-dom/client'
import '../../styles/shell.css'
import './connections.css'
import '../../utils/clicker.ts'
import '../../utils/watchKeysAndPresses.ts'
import '../../utils/dragRegions.ts'
import '../../utils/pageLanguage.ts'
import { host } from '../../host.ts'
import { Connections } from './Connections.tsx'

if (host.flags.isRTL) document.body.classList.add('lang-rtl', 'rtl')
createRoot(document.getElementById('app')!).render(<Connections />)
