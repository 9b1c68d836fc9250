/*
 * Shows items that live at a web address: links, widgets, calculators and simulations. Each
 * preview first turns what the item stores into an address and then picks a view for it: a player,
 * a picture with a link, or a frame. All framed pages go through `Frame`, which sets their
 * permissions and shows a message if there is no address.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { findVideo } from '#ui-kit/media/findVideo.ts'
import { iconOf } from '../list/itemLabels.ts'
import { downloadPath, snapshotPath } from '../services/fileAddresses.ts'
import { webAddress, widgetAddress } from './mediaAddresses.ts'
import { ResourcePreview, VideoPreview } from './mediaPreviews.tsx'
import type { PreviewItem, PreviewProps } from './PreviewItem.ts'
import { PreviewMessage } from './PreviewMessage.tsx'
import { viewOf } from './viewOf.tsx'

/** A link by its snapshot; a linked video plays, and a subscription shows the page that it has opened. */
export function DriveWebPagePreview({ itemData }: PreviewProps) {
  const { name, thumbnailResourceUrl, subscriptionURL, objectType, objectId } = itemData
  // From here on only this result is used, not the stored `url`, which may be something that
  // cannot be opened.
  const url = webAddress(itemData.url)
  // The order of these checks matters: an opened subscription is framed even if its address is
  // that of a video, which would otherwise be played.
  if (subscriptionURL) return <Frame kind="weblink" url={url} name={name} />
  // An HTML item without an address is a stored file, so its own download is framed.
  if (!url && objectType?.startsWith('HTM'))
    return <Frame kind="weblink" url={`${Environment.url}${downloadPath(objectId)}&framed=true`} name={name} />
  if (!url) return <Frame kind="weblink" />
  if (findVideo(url)) return <VideoPreview address={url} name={name} />
  return (
    <ResourcePreview kind="weblink">
      <img src={thumbnailResourceUrl || Environment.url + snapshotPath(url)} alt="" />
      <a className="ov-preview-link" href={url} target="_blank" rel="noopener noreferrer" title={url}>
        <span className="ov-cut" dir="ltr">
          {url.replace(/^https?:\/\//, '')}
        </span>
        <span className="p-icon-external-link" aria-hidden />
      </a>
    </ResourcePreview>
  )
}

export const DriveWidgetPreview = viewOf(({ itemData }: PreviewProps) => (
  <Frame kind="widget" url={widgetAddress(itemData)} name={itemData.name} />
))

/**
 * The item may come under either name. With neither, the frame's message is shown.
 */
export function DriveGraphCalculatorPreview({ itemData, item }: Partial<PreviewProps> & { item?: PreviewItem }) {
  const { url, name } = itemData ?? item ?? {}
  return <Frame kind="graph-calculator" url={webAddress(url)} name={name} />
}

/** These are heavy, and start only when they are asked to. */
export function DriveSimulationPreview({ itemData }: PreviewProps) {
  const { name, objectType, thumbnailResourceUrl, thumbnailPath } = itemData
  const [hasStarted, setHasStarted] = useState(false)
  const url = webAddress(itemData.url)
  const cover = thumbnailResourceUrl || webAddress(thumbnailPath ?? '')
  // With a cover but no address, the picture stays and no start button is drawn. With neither,
  // `Frame` gets no address and shows its message.
  if (hasStarted || (!url && !cover)) return <Frame kind="simulation" url={url} name={name} />
  return (
    <ResourcePreview kind="simulation">
      {cover ? <img src={cover} alt="" /> : <span className={iconOf(objectType)} aria-hidden />}
      {url && <Button icon="p-icon-play" text={lang.drive.details.preview.start} action={() => setHasStarted(true)} />}
    </ResourcePreview>
  )
}

export const DriveThreeDModelPreview = DriveSimulationPreview

/** An outside page keeps its own origin. What would have ours runs without any, and so reaches neither page nor session. */
function Frame({ kind, url, name }: { kind: string; url?: string; name?: string }) {
  if (!url) return <PreviewMessage icon="p-icon-external-link" text={lang.drive.details.preview.empty.address} />
  // For instance, a stored HTML file under our own address may run scripts but gets no origin and
  // can send no forms.
  const sandbox = Environment.isOwnAddress(url) ? 'allow-scripts' : 'allow-scripts allow-same-origin allow-forms'
  // The address is the key, so a new one gets a new frame. Changed `sandbox` values would not
  // affect a page that is already loaded.
  return (
    <ResourcePreview kind={kind}>
      <iframe
        key={url}
        src={url}
        title={name || lang.drive.details.actions.preview}
        sandbox={sandbox}
        allow="fullscreen"
      />
    </ResourcePreview>
  )
}
