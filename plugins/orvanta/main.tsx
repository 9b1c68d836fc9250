import './ui-kit/styles/index.css'
import { createRoot } from 'react-dom/client'

const container = document.getElementById('app')
if (container) createRoot(container).render(<h1>Orvanta</h1>)
