import { type ChangeEvent, Component, createRef, type ReactNode } from 'react'
import PictureFrame, { type AvatarEditorRef } from 'react-avatar-editor'
import { lang } from '#foundation/locale/lang.ts'
import { fillTransparent } from './fillTransparent.ts'
import { JPEG, STORED_QUALITY } from './storedPictures.ts'

interface AvatarEditorPanelProps {
  image: string | File
  /** The picture can't be shown. */
  onLoadFailure: () => unknown
  /** Gets the framed part as a data address. */
  onSave: (picture: string) => unknown
}

/** A picture of a user in a square frame, in which it is moved and zoomed. Its owner calls `handleSave` to get the result. */
export class AvatarEditorPanel extends Component<AvatarEditorPanelProps, { scale: number }> {
  override state = { scale: 1 }
  private readonly frame = createRef<AvatarEditorRef>()

  handleSave = (): void => {
    const canvas = this.frame.current!.getImageScaledToCanvas()
    const context = canvas.getContext('2d')!
    const picture = context.getImageData(0, 0, canvas.width, canvas.height)
    fillTransparent(picture.data)
    context.putImageData(picture, 0, 0)
    this.props.onSave(canvas.toDataURL(JPEG, STORED_QUALITY))
  }

  handleScale = ({ target }: ChangeEvent<HTMLInputElement>): void => {
    this.setState({ scale: Number.parseFloat(target.value) })
  }

  /** Always the same function: the frame loads its picture anew for another one. */
  private readonly handleLoadFailure = (): void => void this.props.onLoadFailure()

  override render(): ReactNode {
    const { scale } = this.state
    return (
      <div className="ov-avatar-editor">
        <PictureFrame
          ref={this.frame}
          image={this.props.image}
          crossOrigin="anonymous"
          width={280}
          height={280}
          border={0}
          scale={scale}
          onLoadFailure={this.handleLoadFailure}
        />
        <label>
          {lang.user.avatar.zoom}:{' '}
          <input
            className="ov-range scale"
            style={{ '--v': `${((scale - 0.5) / 1.5) * 100}%` } as object}
            type="range"
            min={0.5}
            max={2}
            step={0.01}
            value={scale}
            onChange={this.handleScale}
          />
        </label>
      </div>
    )
  }
}
