/*
 * Draws the smaller pieces of an activity's look as SVG fragments: panels, tiles, cards, buttons
 * and icons. themeParts builds one set from a theme's primary, shadow and swatch colours, while
 * the shared parts and type icons are fixed strings made once when the module loads. The Record
 * types tie the keys to the asset tables, so a key added there without a drawing here fails type
 * checking. The fragments carry no size of their own, and their coordinates presume the area each
 * one is meant to fill.
 */
import type { IMAGE_ASSETS } from '#activities/assets/IMAGE_ASSETS.ts'
import { THEME_COLORS, type ThemeName } from '#activities/assets/THEME_COLORS.ts'
import type { THEME_COMPONENTS } from '#activities/assets/THEME_COMPONENTS.ts'
import { box, dot, figure, line, shape, times } from './svg.ts'

const [WHITE, INK, YELLOW] = ['#fff', '#26324a', '#ffd23f']

const panel = (fill: string, radius: number, opacity = 1) => box(0, 0, 100, 100, fill, radius, `opacity="${opacity}"`)
/**
 * A stroke straddles its box's edge, so the box is inset by half the stroke to keep the rim inside
 * the size: for size 100 and width 2 it starts at 1, is 98 wide, and the rim ends at 0 and 100.
 */
const rimmed = (size: number, fill: string, radius: number, rim: string, width: number, more = '') =>
  box(width / 2, width / 2, size - width, size - width, fill, radius, `stroke="${rim}" stroke-width="${width}" ${more}`)
/**
 * The ring is a full disc with a smaller one laid on it. Size 20 gives radii of 10 and 6.8, so 3.2
 * of the ring shows.
 */
const ringed = (size: number, fill: string, ring: string) =>
  dot(size / 2, size / 2, size / 2, ring) + dot(size / 2, size / 2, size * 0.34, fill)

/** All of a theme but its background. */
export function themeParts(theme: ThemeName): Omit<Record<keyof typeof THEME_COMPONENTS, string>, 'BACKGROUND'> {
  const { primary, shadow, swatch } = THEME_COLORS[theme]
  // The radius is half of 52, which makes the ends round. Caps run far past one side so that only
  // one round end shows: from x -70, a width of 128 puts the right end at 58 and the left end well
  // outside.
  const highlight = (x: number, y: number, width: number, height: number) => box(x, y, width, height, primary, 26)
  // Six rows of six, 32 apart, centred on the card of 240. Adding the row number shifts the
  // pattern in every other row. Without it, six to a row would give columns of equal opacity
  // instead of a chequerboard.
  const diamonds = times(36, (i) =>
    shape(
      `M${40 + (i % 6) * 32} ${29 + Math.floor(i / 6) * 32}l11 11l-11 11l-11 -11Z`,
      WHITE,
      (i + Math.floor(i / 6)) % 2 ? 0.18 : 0.36,
    ),
  )
  // Where a white or primary box is 94 high on a panel of 100, the 6 units left over show as a
  // darker lip along the bottom.
  return {
    PROMPT_BACKDROP: panel('#101a2e', 0, 0.55),
    CONTENT_BACKGROUND: panel(WHITE, 18) + rimmed(100, swatch, 17, WHITE, 2, 'fill-opacity=".2"'),
    CONTENT_BACKGROUND_WHITE: panel(WHITE, 18),
    CONTENT_BACKGROUND_SOLID_WHITE: panel(swatch, 24) + box(0, 0, 100, 94, WHITE, 22),
    DUMMY_SPRITE_SLICED: '',
    TILE:
      panel(primary, 12) + box(2.5, 2.5, 95, 95, 'none', 10, `stroke="${WHITE}" stroke-opacity=".2" stroke-width="2"`),
    TILE_SHADOW: panel(shadow, 12),
    TILE_DROP_SHADOW: panel('#101a2e', 13, 0.22),
    TITLE_BAR: panel(shadow, 12),
    FLASH_CARD: panel(shadow, 22) + box(0, 0, 100, 94, primary, 22) + box(6, 6, 88, 82, WHITE, 16),
    CARD_BACK:
      box(0, 0, 240, 240, primary, 16) +
      box(12, 12, 216, 216, 'none', 9, `stroke="${WHITE}" stroke-width="4" opacity=".7"`) +
      diamonds,
    CROSSWORD_CELL: rimmed(100, WHITE, 5, primary, 2),
    CROSSWORD_CELL_SELECTED: rimmed(100, '#ffe78f', 5, shadow, 3.5),
    LABEL_DIAGRAM_DOT: dot(14, 14, 14, WHITE) + dot(14, 14, 11.5, primary) + dot(14, 14, 6, WHITE),
    LABEL_DIAGRAM_DOT_SELECTED: dot(14, 14, 14, WHITE) + dot(14, 14, 11.5, shadow) + dot(14, 14, 7.5, YELLOW),
    PAGINATION_BACKGROUND_CENTER: box(0, 0, 200, 50, WHITE, 25),
    PAGINATION_BUTTON_LEFT: shape('M50 0H25a25 25 0 0 0 0 50H50Z', primary),
    PAGINATION_BUTTON_RIGHT: shape('M0 0H25a25 25 0 0 1 0 50H0Z', primary),
    SCROLL_BAR_THUMB: box(0, 0, 16, 16, primary, 7),
    SCROLL_BAR_TRACK: box(0, 0, 16, 16, shadow, 7, 'opacity=".18"'),
    TIMELINE_DEMARCATION_DOT: ringed(20, WHITE, primary),
    TIMELINE_START_END_DOT: ringed(32, primary, shadow),
    WORD_SEARCH_HIGHLIGHT_LEFT_CAP: highlight(6, 6, 128, 52),
    WORD_SEARCH_HIGHLIGHT_RIGHT_CAP: highlight(-70, 6, 128, 52),
    WORD_SEARCH_HIGHLIGHT_TOP_CAP: highlight(6, 6, 52, 128),
    WORD_SEARCH_HIGHLIGHT_BOTTOM_CAP: highlight(6, -70, 52, 128),
    WORD_SEARCH_HIGHLIGHT_CENTER_HORIZONTAL: highlight(-32, 6, 128, 52),
    WORD_SEARCH_HIGHLIGHT_CENTER_VERTICAL: highlight(6, -32, 52, 128),
    WORD_SEARCH_HIGHLIGHT_CENTER_SINGLE: highlight(6, 6, 52, 52),
  }
}

const speaker = shape('M2 9.5h4.5L13 4v18l-6.5-5.5H2Z', INK)
/**
 * Radius 297 plus half the stroke makes 299.5, so the circle at 300 spans 0.5 to 599.5 and isn't
 * clipped at the left. The fill is translucent so that the shared area shows both colours.
 */
const vennOval = (x: number, color: string, rim: string) =>
  `<ellipse cx="${x}" cy="300" rx="297" ry="297" fill="${color}" fill-opacity=".38" stroke="${rim}" stroke-width="5"/>`

export const SHARED_PARTS: Record<keyof typeof IMAGE_ASSETS, string> = {
  SCORE_HUD_BACKGROUND: box(0, 3, 380, 49, '#101a2e', 24.5, 'opacity=".2"') + box(0, 0, 380, 49, WHITE, 24.5),
  SCORE_HUD_CORRECT_SCORE_BACKGROUND: dot(20, 20, 19, THEME_COLORS.GREEN.primary),
  SCORE_HUD_INCORRECT_SCORE_BACKGROUND: dot(20, 20, 19, THEME_COLORS.RED.primary),
  TIMER_BACKGROUND: box(1.5, 1.5, 93, 53, INK, 18, `stroke="${WHITE}" stroke-width="3"`),
  CORRECT_ANSWER_ICON: line('M4.5 12.5l5 5l10-11', WHITE, 4),
  INCORRECT_ANSWER_ICON: line('M6 6l12 12M18 6L6 18', WHITE, 4),
  PAUSE_ICON: box(5, 4, 6, 18, INK, 2) + box(15, 4, 6, 18, INK, 2),
  RESTART_ICON: line('M5.5 9.5A8.5 8.5 0 1 1 5 16.5M4.5 3.5v6.5H11', INK, 3.2),
  AUDIO_ON_ICON: speaker + line('M16.5 9.5a5 5 0 0 1 0 7M20 6a10 10 0 0 1 0 14', INK, 2.4),
  AUDIO_OFF_ICON: speaker + line('M17 9.5l7 7M24 9.5l-7 7', INK, 2.6),
  YELLOW_BUTTON: dot(25, 25, 25, YELLOW) + line('M9 19A17 17 0 0 1 22 8', '#fff2b3', 3.5),
  YELLOW_BUTTON_SHADOW: dot(25, 25, 25, '#c98f00'),
  PREVIOUS_ICON: line('M16.5 4.5L8 13l8.5 8.5', WHITE, 4.5),
  NEXT_ICON: line('M9.5 4.5L18 13l-8.5 8.5', WHITE, 4.5),
  VENN_DIAGRAM_GRAPHIC: vennOval(300, '#7fd4f7', THEME_COLORS.BLUE.primary) + vennOval(600, YELLOW, '#b57f00'),
  TROPHY: figure('trophy', 80, 150, 160),
}

const tile = (x: number, y: number, width: number, height: number, more = '') =>
  box(x, y, width, height, 'none', 9, `stroke="${WHITE}" stroke-width="9" ${more}`)

/** White on nothing, 128 pixels square. */
export const TYPE_ICONS = {
  missingwords: line('M12 22H116M12 64H28M12 106H84', WHITE, 9) + tile(48, 46, 68, 36, 'stroke-dasharray="15 9"'),
  wordjumble:
    tile(10, 66, 44, 48) +
    tile(74, 66, 44, 48) +
    line('M30 44C40 8 88 8 98 44M22 26l8 20l19-9M106 26l-8 20l-19-9', WHITE, 9),
  activity: line('M14 38H42a17 17 0 1 1 24 0H92V62a17 17 0 1 1 0 26V116H14V88a16 16 0 1 0 0-24Z', WHITE, 9),
}
