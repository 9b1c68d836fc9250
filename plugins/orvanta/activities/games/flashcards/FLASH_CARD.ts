/** Fractions are shares: of the content area for the card, of the card for its buttons and piles. */
export const FLASH_CARD = {
  SIZE: { ACTIVE: { WIDTH: 0.66, HEIGHT: 0.7 }, UPRIGHT: { WIDTH: 0.92, HEIGHT: 0.52 } },
  INNER_PADDING: 24,
  BUTTONS: { LEFT_RIGHT_PADDING: 8, SPACING: 16, TOP_PADDING: 12, SIZE: { HEIGHT: 0.16 } },
  POSITIONING: {
    INACTIVE: {
      /** How far down the stage the piles lie. On an upright one they are above the card. */
      SIZE: { HEIGHT: 0.5, UPRIGHT_HEIGHT: 0.18 },
      ROOT_SPRITE_SIZE: { WIDTH: 0.35, HEIGHT: 0.35 },
    },
  },
  /** From one card to the next as the deck returns; less for a deck that would take longer than `LONGEST_RETURN`. */
  TWEENS: { DELAY: 90, LONGEST_RETURN: 1500 },
} as const
