/*
 * Starts the window for HTTP sign-ins: reads the challenge's id, origin and realm from the query
 * of the page's address, renders Login with them and focuses the window.
 */
import { createRoot } from 'react-dom/client'
import '../../styles/shell.css'
import '../../panels/login/login.css'
import './samlLogin.css'
import '../../utils/clicker.ts'
import '../../utils/watchKeysAndPresses.ts'
import '../../utils/dragRegions.ts'
import '../../utils/pageLanguage.ts'
import { host } from '../../host.ts'
import { Login } from './Login.tsx'

const asked = new URLSearchParams(location.search)
/**
 * A parameter that is absent becomes an empty string.
 */
const question = (name: string) => asked.get(name) ?? ''
createRoot(document.getElementById('app')!).render(
  <Login challengeId={question('id')} origin={question('origin')} realm={question('realm')} />,
)
host.windows.get(host.windowId)?.focus()
