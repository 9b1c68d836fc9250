import '../accounts.css'
import { cssUrl } from '#foundation/utils/cssUrl.ts'

/** A square that stays empty without a picture. */
export function PublisherLogo({ picture }: { picture?: string }) {
  return (
    <span className="avatar large publisher-logo" style={picture ? { backgroundImage: cssUrl(picture) } : undefined} />
  )
}
