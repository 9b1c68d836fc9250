// @vitest-environment jsdom
import { useLayoutEffect } from 'react'
import { expect, onTestFinished, test } from 'vitest'
import { LessonToolStore } from '../../commands/lessonToolStores.ts'
import type { RendererClass } from './renderers/CardRendererFactory.ts'
import { ToolCardContainer } from './ToolCardContainer.tsx'
import { cardOf, cardPage } from './testCard.tsx'

const { draw } = cardPage()

/**
 * Its layout effect runs after the container has rendered but before the container's passive
 * effect, so the override is set between the two. A container that trusted the value it read while
 * rendering would replace 200 with the fitting zoom.
 */
function ZoomingCard() {
  useLayoutEffect(() => {
    LessonToolStore.setZoomOverride(true)
    LessonToolStore.setZoom(200)
  }, [])
  return null
}

test('a zoom that is chosen while the card is being drawn stays', async () => {
  onTestFinished(() => LessonToolStore.reset())
  const CardRender = ZoomingCard as unknown as RendererClass
  await draw(<ToolCardContainer CardRender={CardRender} model={cardOf('a')} width={800} height={600} />)
  expect(LessonToolStore.zoom).toBe(200)
})
