import { ImageUriUploadService } from '#drive/uploads/ImageUriUploadService.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { MediaResource } from '../../commands/addMedia.ts'
import { ComponentEditingService, type EditRequest } from '../../commands/ComponentEditingService.ts'
import { isGroup, withMembers } from '../../commands/groupComponents.ts'
import { readPixels } from '../../model/readPixels.ts'
import { CardGroups } from '../geometry/groups.ts'
import { COMPONENT_FORMAT, type Pasted } from './readClipboard.ts'

/** How far each further paste of the same thing lies from the one before. */
const CASCADE = 15

/** What has been copied, and where it was pasted last. */
export class ComponentClipboard {
  private copiedComponent?: string
  private lastPastedContent?: { cardId: string; content: string; left: number; top: number }

  /** The text for the system's clipboard: the components with the members of their groups. */
  copy({ card, components = [] }: EditRequest): string {
    const copied = withMembers(card.components, components)
    const groups = new CardGroups(card.components)
    this.copiedComponent = JSON.stringify(copied.map((one) => (isGroup(one) ? groups.withBounds(one) : one)))
    return this.copiedComponent
  }

  async paste(pasted: Pasted, request: EditRequest): Promise<void> {
    if (pasted.type === COMPONENT_FORMAT) {
      // Another tab may have copied since.
      this.copiedComponent = pasted.data || this.copiedComponent
      return this.add(request, pasted.type, this.copiedComponent)
    }
    if (pasted.type === 'content') {
      const { styleAsNew } = await import('../views/typingStyle.ts')
      return this.add(request, pasted.type, styleAsNew(pasted.data))
    }
    if (pasted.type !== 'upload') return this.add(request, pasted.type, pasted.data)
    const picture = await store(pasted.picture)
    if (picture) await this.add(request, 'image', picture.id ?? picture.url, picture)
  }

  private async add({ src, card }: EditRequest, type: string, data?: string, resource?: MediaResource): Promise<void> {
    const [content, last] = [`${type} ${data}`, this.lastPastedContent]
    const isRepeat = last?.content === content && last.cardId === card.id
    const offset = isRepeat ? { left: last.left + CASCADE, top: last.top + CASCADE } : { left: 0, top: 0 }
    const { copiedComponent } = this
    const made = await ComponentEditingService.generateComponentData({
      type,
      data,
      card,
      offset,
      resource,
      copiedComponent,
    })
    const components = [made ?? []].flat()
    if (components.length === 0) return
    const least = (side: 'left' | 'top') => Math.min(...components.map(({ styles }) => readPixels(styles?.[side])))
    this.lastPastedContent = { cardId: card.id, content, left: least('left'), top: least('top') }
    await ComponentEditingService.paste(src, card, components)
  }
}

/**
 * Nothing when it fails, and in the desktop shell, which puts the picture on the card by itself. A guest has no files at the
 * school: their picture stays inside the card.
 */
async function store(picture: File | string): Promise<MediaResource | undefined> {
  try {
    const url = typeof picture === 'string' ? picture : await toJpeg(picture)
    if (!UserStore.isAuthenticated() && !DesktopBridge.isDesktopApp()) return { url }
    return await ImageUriUploadService._createResourceFromBase64(url)
  } catch (error) {
    ErrorLog.error('ComponentClipboard -> store', error)
    showRefusal(error, lang.core.cardComponent.pasteFailed)
    return undefined
  }
}

/** A picture as a JPEG's data address, at its own size. A JPEG has no transparency: what shone through is white. */
async function toJpeg(file: Blob): Promise<string> {
  const picture = await createImageBitmap(file)
  const canvas = Object.assign(document.createElement('canvas'), { width: picture.width, height: picture.height })
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0)
  picture.close()
  return canvas.toDataURL('image/jpeg', 0.9)
}
