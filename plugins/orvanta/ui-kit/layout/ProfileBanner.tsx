import clsx from 'clsx'
import { memo, type ReactNode } from 'react'
import { Environment } from '#foundation/rest/Environment.ts'
import { cssUrl } from '#foundation/utils/cssUrl.ts'

export interface ProfileBannerProps {
  /** Only publishers have a picture or a colour of their own. */
  isPublisher?: boolean
  /** Path of the picture on the back-end, with or without its root; it comes before the colour. */
  bgImageUrl?: string
  bgColor?: string
  wrapperCls?: string
  children?: ReactNode
}

/** The banner behind a profile's header. */
export const ProfileBanner = memo(function ProfileBanner({
  isPublisher = false,
  bgImageUrl,
  bgColor,
  wrapperCls = '',
  children,
}: ProfileBannerProps) {
  const picture = bgImageUrl && cssUrl(Environment.getMappedURL(`/fundara/${bgImageUrl.replace(/^\/fundara\//, '')}`))
  const style = picture ? { backgroundImage: picture } : { backgroundColor: bgColor }
  return (
    <div className={clsx('ov-profile-banner', wrapperCls)} style={isPublisher ? style : undefined}>
      {children}
    </div>
  )
})
