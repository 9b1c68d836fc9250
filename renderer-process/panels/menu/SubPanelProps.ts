import type { PanelSize } from '../../components/panel/Panel.tsx'

export interface SubPanelProps {
  /** That of the panel beneath. */
  panelSize?: PanelSize | ''
  onBackClick?: () => unknown
}
