import type { Gallery } from '../gallery/gallery.ts'
import { DivContainer } from './DivContainer.tsx'
import { TwoColumnLayout } from './TwoColumnLayout.tsx'

const gallery: Gallery = {
  TwoColumnLayout: () => (
    <TwoColumnLayout>
      <p>Menu</p>
      <p>Content</p>
    </TwoColumnLayout>
  ),
  DivContainer: () => <DivContainer className={['ov-card', { 'ov-muted': true }]}>A plain block</DivContainer>,
}

export default gallery
