/*
 * Draws the links to the drive and, where the configuration has one, to the marketplace. The two
 * exported forms differ only in the block class and the variant they pass to the same inner
 * component, and that variant also decides how much a link says.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'

/**
 * Has two uses that must stay in step: it is appended to the link's class, giving
 * `ov-ocm-quick-link--empty-state`, and it is compared to decide whether the link explains itself.
 */
const EMPTY_STATE = '--empty-state'

export function OVOCMRecentlyInDriveEmptyState() {
  return <QuickLinks block="ov-ocm-recently-in-drive-empty-state" variantCls={EMPTY_STATE} />
}

export function OVOCMRecentlyInDriveListQuickLinks() {
  return <QuickLinks block="ov-ocm-recently-in-drive-list-quick-links" />
}

function QuickLinks({ block, variantCls }: { block: string; variantCls?: string }) {
  // Both entries are spread into the link as props, so they have to carry `title` and `message`
  // under just these names.
  const { resources, marketplace } = lang.elementOpenClass.myResources.quickLinks
  return (
    <div className={block}>
      <OVOCMQuickLink route={ROUTES.DRIVE_PAGE} iconCls="p-icon-folder" variantCls={variantCls} {...resources} />
      {AppConfig.hasMarketplace() && (
        <OVOCMQuickLink
          route={ROUTES.MARKETPLACE}
          iconCls="p-icon-shopping-cart"
          variantCls={variantCls}
          {...marketplace}
        />
      )}
    </div>
  )
}

interface QuickLinkProps {
  /**
   * Without the leading `#!/`, which the link puts in front itself.
   */
  route: string
  iconCls: string
  title: string
  message: string
  variantCls?: string
}

/** In an empty panel it explains where it leads; under a list an arrow is enough. */
function OVOCMQuickLink({ route, iconCls, title, message, variantCls = '' }: QuickLinkProps) {
  // Either the message or the arrow is drawn, not both and not neither. Any other variant, or
  // none, gives the arrow.
  const explains = variantCls === EMPTY_STATE
  return (
    <a className={`ov-ocm-quick-link${variantCls}`} href={`#!/${route}`}>
      <span className={iconCls} aria-hidden="true" />
      <span className="ov-grow">
        <strong>{title}</strong>
        {explains && <span className="ov-muted ov-small">{message}</span>}
      </span>
      {!explains && <span className="p-icon-arrow-circle-right" aria-hidden="true" />}
    </a>
  )
}
