/*
 * Shows a tile for each card ratio and hands the chosen one to the caller on submit. The choice
 * lives in the panel alone until then, and submitting is possible only while it differs from the
 * lesson's present ratio.
 */
import { useState } from 'react'
import { CARD_RATIO } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { getAspectRatioSize } from '#lesson/model/cardSizes.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { Panel } from './Panel.tsx'

interface CardSetupPanelProps {
  lesson: Lesson
  onRatioSelected: (ratio: string) => unknown
  onCancel: () => unknown
}

/** Chooses the ratio of all cards. */
export function CardSetupPanel({ lesson, onRatioSelected, onCancel }: CardSetupPanelProps) {
  // A lesson without a ratio of its own counts as standard, so that tile is the pressed one at
  // first.
  const present = lesson.styles?.cardAspectRatio ?? CARD_RATIO.STANDARD
  // Undefined until a tile is pressed. Until then the choice follows the lesson, even if its ratio
  // changes while the panel is open.
  const [chosen = present, setChosen] = useState<string>()
  const texts = lang.lesson.builder.cardSetup
  return (
    <Panel
      title={lang.tools.cardResolution}
      submitText={texts.apply}
      canSubmit={chosen !== present}
      onSubmit={() => onRatioSelected(chosen)}
      onCancel={onCancel}
    >
      <p className="ov-muted ov-small">{texts.hint}</p>
      <div className="ov-panel-tiles">
        {Object.values(CARD_RATIO).map((ratio) => {
          // The size serves twice: as the text on the tile and, divided, as the shape of the
          // little sheet. 1200 × 900 would give 1.33.
          const { width, height } = getAspectRatioSize(ratio, lesson)
          return (
            <button
              key={ratio}
              type="button"
              className="ov-panel-tile"
              aria-pressed={ratio === chosen}
              onClick={() => setChosen(ratio)}
            >
              <span className="ov-ratio-sheet" style={{ aspectRatio: width / height }} />
              <b className="ov-num">{ratio}</b>
              <span className="ov-muted ov-num" dir="ltr">
                {width} × {height}
              </span>
            </button>
          )
        })}
      </div>
    </Panel>
  )
}
