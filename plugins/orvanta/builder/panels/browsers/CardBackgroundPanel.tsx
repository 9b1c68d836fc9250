import { ResourceBrowseDialog } from '#drive/choosers/ResourceBrowseDialog.tsx'
import { objectTypesOf } from '#drive/services/componentTypes.ts'
import type { DriveResource } from '#drive/services/DriveResource.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { inTime } from '#foundation/events/inTime.ts'
import { lang } from '#foundation/locale/lang.ts'
import { comingEdits } from '#lesson/editing/comingEdits.ts'
import type { CardStyles } from '#lesson/model/Lesson.ts'
import { backgroundAddress } from '#lesson/stage/views/addresses.ts'
import { readPicture } from '#lesson/stage/views/groundOf.ts'
import { DriveBrowserPanel } from './DriveBrowserPanel.tsx'

const PATIENCE = 1500

interface CardBackgroundPanelProps {
  onBackgroundSelected: (styles: CardStyles) => unknown
  onCancel: () => unknown
}

const BACKGROUNDS = [...objectTypesOf('IMAGE'), 'COLOR', 'BACKGROUND']
const { WEB_IMAGE, USER_DRIVE, USER_COMMUNITY, TENANT_COMMUNITY, DROP_BOX, GOOGLE_DRIVE, SKY_DRIVE } = SOURCE_TYPES

/** Chooses a picture, a wallpaper or a colour. */
export default function CardBackgroundPanel({ onBackgroundSelected, onCancel }: CardBackgroundPanelProps) {
  const browserConfig = {
    title: lang.core.carousel.contextMenuOptionChangeBackground,
    allowUpload: true,
    useContentFilters: true,
    selectableFilters: BACKGROUNDS,
    contentFilters: [...BACKGROUNDS, 'CATEGORY'],
    providerFilters: [WEB_IMAGE, USER_DRIVE, USER_COMMUNITY, TENANT_COMMUNITY, DROP_BOX, GOOGLE_DRIVE, SKY_DRIVE],
  }
  const handleSelect = async (item: DriveResource) => {
    const styles = backgroundStyles(item)
    const picture = backgroundAddress({ styles })
    // The theme's titles change with it where they couldn't be read on the picture. A slow one isn't waited for.
    if (picture) await inTime(readPicture(picture), PATIENCE)
    onBackgroundSelected(styles)
  }
  return (
    <DriveBrowserPanel
      BrowserPanelClass={ResourceBrowseDialog}
      {...{ browserConfig, onCancel }}
      onSelect={(item) => comingEdits.note(handleSelect(item))}
    />
  )
}

/** A picture of the school's is named without its host, so that the lesson outlives a change of the school's address. */
function backgroundStyles({ objectType, id, formattedURL, url }: DriveResource): CardStyles {
  if (objectType === 'COLOR') return { backgroundColor: id, backgroundImage: '' }
  const address = (formattedURL || url || id).replace(/[\s"'()]/g, (sign) => `%${sign.charCodeAt(0).toString(16)}`)
  return { backgroundImage: `url(${address})`, backgroundSize: '100% 100%', backgroundColor: 'transparent' }
}
