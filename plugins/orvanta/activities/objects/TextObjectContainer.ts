/*
 * Takes a text object made by its caller, sizes its font to the container's box and adds that same
 * object, not a copy.
 */
import { type ContainerConfig, ContainerObject } from './ContainerObject.ts'
import { requireConfig } from './requireConfig.ts'
import type { TextObject } from './TextObject.ts'

export interface TextObjectContainerConfig extends ContainerConfig {
  textObject: TextObject
}

/** Shows a ready-made text, which it fits once. */
export class TextObjectContainer extends ContainerObject<TextObjectContainerConfig> {
  protected override _initializeConfig(config: TextObjectContainerConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'textObject')
  }

  protected override _create(): void {
    super._create()
    const { textObject, width, height } = this.config
    // Sets no wrap width, unlike `fitInto`: a text that is to break into lines needs its
    // `wordWrap` beforehand.
    textObject.setFontSizeDynamic(width, height)
    this.addGameObject(textObject)
  }

  getTextObject(): TextObject {
    return this.config.textObject
  }
}
