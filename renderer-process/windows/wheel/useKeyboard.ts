import { useEffect } from 'react'
import { takeStepBack } from '../../components/takeStepBack.ts'
import type { PanelClass } from '../../panels/panelProps.ts'
import type { WheelStore } from './WheelStore.ts'

const focus = (selector: string) => document.querySelector<HTMLElement>(selector)?.focus({ preventScroll: true })

/** Escape goes back step by step, at last to the hub alone. What closes gives the keyboard back to the hub. */
export function useKeyboard(wheel: WheelStore, panel: PanelClass | false): void {
  useEffect(() => {
    const handleKeyDown = ({ key }: KeyboardEvent) => {
      if (key !== 'Escape') return
      const { collapsed, recorder } = wheel.state
      // The recorder's buttons stay within reach.
      const isOpen = wheel.state.panel !== false || !(collapsed || recorder)
      if (!takeStepBack() && isOpen) wheel.handleWheelClick()
    }
    addEventListener('keydown', handleKeyDown)
    return () => removeEventListener('keydown', handleKeyDown)
  }, [wheel])
  const isOpen = panel !== false
  useEffect(() => {
    if (isOpen) return () => focus('.lines-button')
  }, [isOpen])
}

/** Stands beside a panel whose code may still be on its way, and takes the keyboard there. */
export function PanelFocus({ panel }: { panel: PanelClass }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each panel
  useEffect(() => {
    // Fields that want to be typed into have it already.
    if (!document.activeElement?.closest('.wheel > .rcsstg')) focus('.wheel > .fade-appear button')
  }, [panel])
  return null
}
