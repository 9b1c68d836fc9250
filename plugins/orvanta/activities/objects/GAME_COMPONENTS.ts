import { namesOf } from '#foundation/constants/namesOf.ts'

/** Sizes are for a stage of 800 by 600; `grow` of the stage gives them for a larger one. */
export const FONTS = {
  COLORS: { DEFAULT: '#1C1A24', WHITE: '#FFFFFF', OUTLINE: '#1C1A24' },
  /** A text goes below `MIN` only where it would be cut off otherwise. */
  SIZE: { DEFAULT: 20, MIN: 14, MAX: 26, OVERRIDE_MAX_PROMPTS: 48, OVERRIDE_MAX_FLASHCARDS: 64 },
  /** Sides follow a text's own direction. */
  ALIGNMENT: { LEFT: 'start', CENTER: 'center', RIGHT: 'end' },
} as const

const shares = (WIDTH: number, HEIGHT: number) => ({ WIDTH, HEIGHT })

/** Whole numbers are pixels or milliseconds, fractions are shares of what holds the object. */
export const GAME_COMPONENTS = {
  SPRITE: {
    SIZE: {
      DEFAULT_SIZE: 100,
      /** In the place of a length: the picture's own. */
      DEFAULT_SPRITE_SIZE: -1,
      USER_IMAGES: { MAX: { WIDTH: 500, HEIGHT: 500 } },
    },
  },
  BUTTON: { PRESSED_SIZE: 0.95, TWEEN_DURATION: 200, TEXT_PADDING: 8 },
  TEXT_CONTAINER: { INNER_PADDING: 12 },
  LINE: { DEFAULT_SIZE: 4, COLORS: { DEFAULT: 0x1c1a24, WHITE: 0xffffff } },
  GAME_TILE: {
    SIZES: { MIN: { WIDTH: 120, HEIGHT: 56 } },
    EDGE_OFFSET: 6,
    SHADOW_OFFSET: 3,
    INNER_PADDING: 4,
    OBJECT_ALIGNMENT: namesOf('CENTER', 'LEFT', 'RIGHT', 'TOP', 'BOTTOM'),
    OBJECT_ALIGNMENT_SIZES: {
      LEFT: { SPRITE_OBJECT: shares(0.3, 1), TEXT_OBJECT: shares(0.7, 1), CONTENT_SPACING: 8 },
      RIGHT: { SPRITE_OBJECT: shares(0.3, 1), TEXT_OBJECT: shares(0.7, 1) },
      TOP: { SPRITE_OBJECT: shares(1, 0.62), TEXT_OBJECT: shares(1, 0.38) },
      BOTTOM: { SPRITE_OBJECT: shares(1, 0.62), TEXT_OBJECT: shares(1, 0.38) },
    },
    SIZE: { TWEENS: { PICKED_UP: shares(0.06, 0.06) } },
  },
  DROP_CONTAINER: {
    /** Which of the two changes its size when a tile is placed: the slot itself, or the tile. */
    RESIZE_MODE: namesOf('SELF', 'OTHER'),
  },
  CATEGORY_ITEM_CONTAINER: { INSTANCE_NAME: 'CATEGORY_ITEM_CONTAINER' },
  SCROLL_CONTAINER: {
    SCROLL_MODE: namesOf('VERTICAL', 'HORIZONTAL'),
    INNER_PADDING: 12,
    AUTO_SCROLL: {
      /** Pixels in a second. */
      SPEED: 420,
      HIT_BOXES: { SIZE: { VERTICAL: { HEIGHT: 0.2 }, HORIZONTAL: { WIDTH: 0.1 } } },
    },
  },
  SCROLL_BAR_TRACK: { INSTANCE_NAME: 'SCROLL_BAR_TRACK', THICKNESS: 8, PADDING: 12, CONTENT_SPACING: 10 },
  SCROLL_BAR_THUMB: {
    SIZE: { VERTICAL: { WIDTH: 16, HEIGHT: 64 }, HORIZONTAL: { WIDTH: 64, HEIGHT: 16 } },
    HIT_AREA: { VERTICAL: { WIDTH: 2.75, HEIGHT: 1 }, HORIZONTAL: { WIDTH: 1, HEIGHT: 2.75 } },
  },
  TWEEN_CONTROLLER: {
    TWEEN_METHOD: namesOf('TO', 'FROM'),
    DEFAULT_DURATION: 450,
    FLIP_DURATION: 360,
    DEFAULT_OFFSCREEN_OFFSET: 1200,
  },
  HUD_CONTROLLER: { HUD_CENTER: { INNER_PADDING: 6 }, COUNTER_FONT_SIZE: 18, TIMER_FONT_SIZE: 22 },
  PROMPT: {
    SIZE: shares(0.6, 0.6),
    INNER_PADDING: 28,
    MIN_WIDTH: 450,
    HEIGHTS: { TITLE: 0.22, BODY: 0.48, BUTTON: 0.2 },
  },
} as const

export type ScrollMode = keyof typeof GAME_COMPONENTS.SCROLL_CONTAINER.SCROLL_MODE
