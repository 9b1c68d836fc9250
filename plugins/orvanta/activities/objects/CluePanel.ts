import type { GameItem } from '../engine/GameContent.ts'
import { type ContainerConfig, ContainerObject } from './ContainerObject.ts'
import { FONTS } from './GAME_COMPONENTS.ts'

export interface ClueConfig extends ContainerConfig {
  clue: GameItem
}

/** The most of the width that a picture takes beside a text. */
const PICTURE_WIDTH = 0.34

/** A clue: its picture on the left and its text beside that, or the one that it has in the middle. */
export class CluePanel extends ContainerObject<ClueConfig> {
  protected override _create(): void {
    super._create()
    const { width, height, clue } = this.config
    const { image, text } = clue
    const contentHeight = 0.9 * height
    const margin = Math.min(height - contentHeight, width * 0.03)
    image?.resizeByHeight(contentHeight, Math.min(contentHeight, text ? width * PICTURE_WIDTH : width))
    const textStart = image ? image.getWidth() + 2 * margin : margin
    text?.fitInto(width - textStart - margin, contentHeight)
    if (image) this.place(image, text ? (image.getWidth() - width) / 2 + margin : 0)
    if (text) this.place(text, image ? textStart + (text.getWidth() - width) / 2 : 0)
    if (image) text?.setTextAlignment(FONTS.ALIGNMENT.LEFT)
  }
}
