import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { parseHtml } from '#foundation/utils/parseHtml.ts'
import { MediaPlaceholder, MissingContent } from '#ui-kit/elements/states/MediaPlaceholder.tsx'
import { EmbeddableService } from '../../model/EmbeddableService.ts'
import { pageAddress } from './addresses.ts'
import { StillPicture } from './StillPicture.tsx'

export interface WebContentProps {
  /** Checked by `pageAddress`. */
  url?: string
  imgUrl?: string
  /** Embedded HTML, shown in place of a page. */
  content?: string
  isLink?: boolean
  linkTitle?: string
  isWidget?: boolean
  interactiveEnable?: boolean
  isThumbnail?: boolean
}

const SANDBOX = 'allow-pointer-lock allow-scripts allow-forms'

/** A page in a frame, its picture, embedded HTML or a link. Only live content runs and takes input. */
export function WebContentView(props: WebContentProps) {
  const { url = '', imgUrl, content, isLink, linkTitle, isWidget, isThumbnail } = props
  // Our server lets no pages of another school through.
  const interactiveEnable = props.interactiveEnable && !url.includes('/resource/outsideFile/')
  const title = linkTitle || hostOf(url)
  const needsAsking = Boolean(
    interactiveEnable && url && !content && !isLink && !isWidget && !Environment.isOwnAddress(url),
  )
  const { value: allowsFrames } = useLoaded(needsAsking ? url : '', () => (needsAsking ? askForFrames(url) : undefined))

  if (content) {
    const framed = loneFrameAddress(content)
    if (interactiveEnable) return <Frame title={title} url={framed} html={content} />
    if (isThumbnail || framed) return <MediaPlaceholder icon="p-icon-embed" label={title || hostOf(framed)} />
    return (
      <iframe
        className="ov-still-content"
        title={title || lang.card.stage.embedded}
        sandbox=""
        srcDoc={content}
        inert
      />
    )
  }
  if (!url) return <MissingContent />
  if (isLink || allowsFrames === false) {
    const face = <MediaPlaceholder isLink icon="p-icon-external-link" label={title} />
    if (!interactiveEnable) return face
    return (
      <a className="ov-live-content ov-web-link" href={url} target="_blank" rel="noopener noreferrer" draggable={false}>
        {face}
      </a>
    )
  }
  if (interactiveEnable && (allowsFrames || !needsAsking)) return <Frame title={title} url={url} />
  return (
    <StillPicture address={imgUrl}>
      <MediaPlaceholder icon={isWidget ? 'p-icon-puzzle-piece' : 'p-icon-language'} label={title} />
    </StillPicture>
  )
}

/** An outside page keeps its own origin. What would have ours runs without any, and so reaches neither page nor session. */
function Frame({ title, url, html }: { title: string; url: string; html?: string }) {
  const sandbox = url && !Environment.isOwnAddress(url) ? `allow-same-origin ${SANDBOX}` : SANDBOX
  return (
    <iframe
      // A frame keeps the rights that it was loaded with.
      key={sandbox}
      className="ov-live-content"
      title={title || lang.card.stage.embedded}
      sandbox={sandbox}
      allow="fullscreen"
      {...(url ? { src: url.includes('/downloadResourceFile?') ? `${url}&framed=true` : url } : { srcDoc: html })}
    />
  )
}

/**
 * Most embed codes are one frame, whose page wouldn't work inside a frame without origin: it is framed by itself. Its address may
 * hold a whole drawing.
 */
function loneFrameAddress(html: string): string {
  const holder = parseHtml(html)
  const frames = holder.querySelectorAll('iframe')
  const isAlone = frames.length === 1 && !holder.textContent?.trim() && !holder.querySelector('script, img')
  return isAlone ? pageAddress(frames[0]?.getAttribute('src') ?? '') : ''
}

function askForFrames(url: string): Promise<boolean> {
  return EmbeddableService.isEmbeddable(url).then(
    () => true,
    () => false,
  )
}

/** Without what is the same everywhere, a name mostly has room on one line. */
function hostOf(url: string): string {
  return url && !Environment.isOwnAddress(url) ? new URL(url).hostname.replace(/^www\./, '') : ''
}
