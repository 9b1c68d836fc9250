import { createRoot } from 'react-dom/client'
import '#ui-kit/styles/index.css'
import '../../styles/wheel.css'
import '../../utils/clicker.ts'
import '../../utils/dragRegions.ts'
import { Wheel } from './Wheel.tsx'

createRoot(document.getElementById('app')!).render(<Wheel />)
