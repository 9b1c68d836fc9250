import { Component, createRef } from 'react'
import PictureFrame, { type AvatarEditorRef, type Props } from 'react-avatar-editor'
import { fillTransparent } from './fillTransparent.ts'

export const JPEG = 'image/jpeg'
/** Pictures of people are shown small. */
export const STORED_QUALITY = 0.3

/** A picture in a square frame, which the user moves and zooms. */
export class AvatarEditor extends Component<Props> {
  private readonly frame = createRef<AvatarEditorRef>()

  /** The framed part as a data address. */
  customGetImage(type: string, quality: number): string {
    const canvas = this.paint()
    const context = canvas.getContext('2d')!
    const picture = context.getImageData(0, 0, canvas.width, canvas.height)
    fillTransparent(picture.data)
    context.putImageData(picture, 0, 0)
    return canvas.toDataURL(type, quality)
  }

  getBlobImage(callback: (blob: Blob | null) => unknown, type: string, quality: number): void {
    this.paint().toBlob(callback, type, quality)
  }

  override render() {
    return <PictureFrame {...this.props} ref={this.frame} crossOrigin="anonymous" />
  }

  private paint(): HTMLCanvasElement {
    return this.frame.current!.getImageScaledToCanvas()
  }
}
