/*
 * Shows the badge with the controls for its design: a toolbar for shape, panes and reset, the
 * canvas with its text, the colours and the sliders. It holds no state. Each change of the design
 * goes out as a partial set of metadata through `onMetadataChange`, and the result comes back in
 * `entity`; the toolbar's buttons report an action instead.
 */
import { CLASS_PAGE_CONSTANTS } from '#classes/class-page/shell/CLASS_PAGE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { RangeSlider } from '#ui-kit/controls/RangeSlider.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import type { Badge, BadgeMetadata } from '../model/badgeRecords.ts'
import { BADGE_BUILDER_CONSTANTS, type BuilderAction, type Pane } from './BADGE_BUILDER_CONSTANTS.ts'
import { BadgeCanvas } from './BadgeCanvas.tsx'
import { BadgeColorPalette } from './BadgeColorPalette.tsx'
import { shapeOf } from './shapes.ts'

interface BadgeDesignerProps {
  entity: Badge
  /** The design has unsaved changes. */
  isModified: boolean
  /**
   * Keeps the picture button off, since opening the pictures would replace the pane that holds the
   * unsaved properties.
   */
  propertiesModified: boolean
  /** The pane that is open. */
  actionType?: Pane
  temporaryImageId?: string
  onToolbarActionDidClick: (action: BuilderAction) => void
  onMetadataChange: (changes: Partial<BadgeMetadata>) => void
}

/**
 * The sliders count in whole steps, while the metadata hold fractions: 0.38 is shown as 38, and 39
 * is sent as 0.39. Rounding is needed because 0.29 * 100 falls just short of 29.
 */
const STEPS = 100

/** The picture of a badge with all that shapes it. */
export function BadgeDesignerPanel(props: BadgeDesignerProps) {
  const { entity, temporaryImageId, onMetadataChange } = props
  // A picture on trial is shown in place of the chosen one, without being written into the entity.
  // It also turns on the slider for the picture's size.
  const look = { ...entity.badgeMetadata, imageId: temporaryImageId ?? entity.badgeMetadata.imageId }
  return (
    <div className="ov-badge-designer">
      <BadgeDesignerToolbar {...props} />
      <div className="ov-badge-designer__body">
        <BadgeCanvas look={look} onTextChange={(badgeText) => onMetadataChange({ badgeText })} />
        <div className="ov-card ov-badge-designer__controls">
          <BadgeColorPalette
            lightColor={look.lightColor}
            onPaletteSelect={(_, [lightColor, darkColor]) => onMetadataChange({ lightColor, darkColor })}
          />
          {[...shapeOf(look).fractions, 'imageSize' as const].map((field) => (
            <RangeSlider
              key={field}
              layoutVertical
              label={lang.badge.builder.designer[`${field}Label`]}
              max={STEPS}
              value={Math.round(look[field] * STEPS)}
              disabled={field === 'imageSize' && !look.imageId}
              onRangeChange={(value) => onMetadataChange({ [field]: value / STEPS })}
            />
          ))}
        </div>
      </div>
    </div>
  )
}

/**
 * Its buttons depend on where the badge stands. A new badge has no id and shows its properties in
 * any case, so both pane buttons are off. The reset follows the design's changes alone and stays
 * off while only properties are modified.
 */
function BadgeDesignerToolbar(props: BadgeDesignerProps) {
  const { entity, isModified, propertiesModified, actionType, onToolbarActionDidClick, onMetadataChange } = props
  const texts = lang.badge.builder.designer
  const { IMAGE, PROPERTY, RESET } = BADGE_BUILDER_CONSTANTS.ACTION
  const { SHIELD, SHIELD_INSET_CORNER, FANCY_SHIELD, SEAL } = CLASS_PAGE_CONSTANTS.BADGE_SHAPES
  const shapes = [
    { id: SHIELD, text: texts.shieldLabel },
    { id: SHIELD_INSET_CORNER, text: texts.shieldWithInsetCornersLabel },
    { id: FANCY_SHIELD, text: texts.fancyShieldLabel },
    { id: SEAL, text: texts.sealLabel },
  ]
  // `action` is the value that goes to the page, which decides whether it opens a pane or resets
  // the design.
  const tool = (action: BuilderAction, icon: string, text: string, disabled: boolean) => (
    <Button buttonType={3} icon={icon} text={text} disabled={disabled} action={() => onToolbarActionDidClick(action)} />
  )
  return (
    <div className="ov-toolbar horizontal ov-badge-toolbar">
      <DropdownList
        aria-label={texts.shapeLabel}
        data={shapes}
        textField="text"
        valueField="id"
        value={entity.badgeMetadata.badgeShape}
        onChange={(shape) => onMetadataChange({ badgeShape: (shape as { id: string }).id })}
      />
      {tool(IMAGE, 'p-icon-photo', texts.addImageButtonLabel, actionType === IMAGE || propertiesModified || !entity.id)}
      {tool(PROPERTY, 'p-icon-info-circle', texts.propertiesButtonLabel, actionType === PROPERTY || !entity.id)}
      {tool(RESET, 'p-icon-rotate-left', texts.resetButtonLbl, !isModified)}
    </div>
  )
}
