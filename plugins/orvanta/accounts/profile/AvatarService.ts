import { RestClient } from '#foundation/rest/RestClient.ts'
import { JPEG, STORED_QUALITY } from './AvatarEditor.tsx'

const SIDE = 512

const isData = (picture: string) => picture.startsWith('data:image/')

/** Pictures of users: the picture itself as a data address, or the address of one that the school offers. */
export const AvatarService = {
  setAvatar<Data = unknown>(picture: string, id = ''): Promise<Data> {
    const path = isData(picture) ? '/profile/avatar/custom/' : '/profile/avatar/'
    return RestClient.handle<Data>({ method: 'PUT', url: path + id, data: picture || '""' })
  },

  deleteAvatar<Data = unknown>(id = ''): Promise<Data> {
    return RestClient.handle<Data>({ method: 'DELETE', url: `/profile/avatar/${id}` })
  },

  /** The picture itself; one that can't be loaded rejects with its address. */
  async stockToBase64(picture: string): Promise<string> {
    if (isData(picture)) return picture
    const image = await loadImage(picture)
    const ratio = window.devicePixelRatio || 1
    const canvas = document.createElement('canvas')
    canvas.width = canvas.height = SIDE * ratio
    const context = canvas.getContext('2d')!
    context.scale(ratio, ratio)
    context.drawImage(image, 0, 0, SIDE, SIDE)
    return canvas.toDataURL(JPEG, STORED_QUALITY)
  },
}

function loadImage(address: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image()
    image.crossOrigin = 'anonymous'
    image.onload = () => resolve(image)
    image.onerror = () => reject(address)
    image.src = address
  })
}
