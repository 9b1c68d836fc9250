import { pictureTable } from './pictureTable.ts'

/** The pictures that all themes share. */
export const IMAGE_ASSETS = pictureTable({
  SCORE_HUD_BACKGROUND: [380, 52],
  SCORE_HUD_CORRECT_SCORE_BACKGROUND: [40, 40],
  SCORE_HUD_INCORRECT_SCORE_BACKGROUND: [40, 40],
  /** The timer's face, which is dark: its text is white. */
  TIMER_BACKGROUND: [96, 56],
  CORRECT_ANSWER_ICON: [24, 24],
  INCORRECT_ANSWER_ICON: [24, 24],
  PAUSE_ICON: [26, 26],
  RESTART_ICON: [26, 26],
  AUDIO_ON_ICON: [26, 26],
  AUDIO_OFF_ICON: [26, 26],
  YELLOW_BUTTON: [50, 50],
  YELLOW_BUTTON_SHADOW: [50, 50],
  PREVIOUS_ICON: [26, 26],
  NEXT_ICON: [26, 26],
  VENN_DIAGRAM_GRAPHIC: [900, 600],
  TROPHY: [160, 160],
})
