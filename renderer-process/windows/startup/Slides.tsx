/*
 * Puts the feature slider into a window frame whose title and buttons the caller chooses.
 */
import { Window, type WindowProps } from '../../components/Window.tsx'
import { FeatureSlider } from './FeatureSlider.tsx'

export function Slides({ windowProps = {} }: { windowProps?: WindowProps }) {
  return (
    <Window {...windowProps}>
      <FeatureSlider />
    </Window>
  )
}
