// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import { memo, type ReactNode, type SyntheticEvent, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LoadingSpinner } from '../states/loading.tsx'

export interface ImageLoaderPlusProps {
  url?: string
  wrapperCls?: string
  errorMessage?: string
  onLoad?: (event: SyntheticEvent) => unknown
  onError?: (event: SyntheticEvent) => unknown
  /** Draws what is shown while the picture loads. */
  preLoader?: () => ReactNode
}

/** A picture with something in its place until it is there, and a message when it can't be had. */
export const ImageLoaderPlus = memo(function ImageLoaderPlus({
  url = '',
  wrapperCls = '',
  errorMessage = lang.elementImageLoaderPlus.failLoad,
  onLoad,
  onError,
  preLoader = () => <LoadingSpinner />,
}: ImageLoaderPlusProps) {
  const [ended, setEnded] = useState<{ url: string; isLoaded: boolean }>()
  const end = (isLoaded: boolean, event: SyntheticEvent, report?: (event: SyntheticEvent) => unknown) => {
    setEnded({ url, isLoaded })
    report?.(event)
  }
  const isWaiting = ended?.url !== url
  const hasFailed = !url || (!isWaiting && !ended.isLoaded)
  return (
    <div className={clsx('ov-image-loader', wrapperCls)}>
      {hasFailed ? (
        errorMessage
      ) : (
        <>
          {isWaiting && preLoader()}
          <img
            key={url}
            src={url}
            alt=""
            hidden={isWaiting}
            onLoad={(event) => end(true, event, onLoad)}
            onError={(event) => end(false, event, onError)}
          />
        </>
      )}
    </div>
  )
})
