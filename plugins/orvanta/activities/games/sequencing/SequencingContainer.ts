/*
 * Builds one numbered row with a slot for a tile. _create makes the number and the slot and leaves
 * their fitting to resize, which divides the width by SEQUENCING_WIDTHS, so a row that changes its
 * size later goes the same way.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { ContainerConfig } from '../../objects/ContainerObject.ts'
import { DropContainer } from '../../objects/DropContainer.ts'
import { FONTS } from '../../objects/GAME_COMPONENTS.ts'
import { requireConfig } from '../../objects/requireConfig.ts'
import { SlotRow } from '../../objects/SlotRow.ts'
import { TextObject } from '../../objects/TextObject.ts'

export interface SequencingConfig extends ContainerConfig {
  sequenceNumber: number
}

/** Shares of a row's width. */
export const SEQUENCING_WIDTHS = { NUMBER: 0.13, SLOT: 0.86 }

/** A row: its number, and the slot for what comes at that place. */
export class SequencingContainer extends SlotRow<SequencingConfig> {
  declare private sequenceNumberText: TextObject

  protected override _initializeConfig(config: SequencingConfig): void {
    super._initializeConfig(config)
    requireConfig(config, 'sequenceNumber')
  }

  protected override _create(): void {
    super._create()
    this.setInstanceName('SEQUENCING_CONTAINER')
    const { activityGame, width, height, sequenceNumber } = this.config
    const number = new TextObject({ activityGame, text: `${sequenceNumber}.`, color: FONTS.COLORS.WHITE })
    number.useTextOutline(true)
    this.sequenceNumberText = this.place(number)
    const name = stringFormat(lang.activity.player.tiles.slot, sequenceNumber)
    // As wide as the whole row at first; the resize that follows fits it to its share.
    this.dropContainer = this.place(new DropContainer({ activityGame, width, height, name }))
    // Has to come after the number is placed, because resize sets the font size and x of
    // sequenceNumberText.
    this.resize(width, height)
  }

  override resize(width: number, height: number): void {
    super.resize(width, height)
    const numberWidth = width * SEQUENCING_WIDTHS.NUMBER
    this.sequenceNumberText.setFontSizeDynamic(numberWidth, height)
    // Counted from the row's centre: in a row 100 wide the number has 13, so its centre lies at
    // (13 - 100) / 2 = -43.5, which is 6.5 in from the left end at -50.
    this.sequenceNumberText.setX((numberWidth - width) / 2)
    // Of those 100 the slot takes 86, which leaves 1 free beside the number's 13.
    this.fitSlot(width * SEQUENCING_WIDTHS.SLOT)
  }
}
