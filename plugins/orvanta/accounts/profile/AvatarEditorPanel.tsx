/*
 * Puts a picture into AvatarEditor's frame, with optional sliders for zoom and corners, and turns
 * the framed part into a JPEG on request. The sliders write to state, which render hands to the
 * editor as scale and borderRadius. Nothing is exported while the user works: the owner calls
 * handleSave through a ref, and the result comes back through onSave, as a string or together with
 * a blob.
 */
import { type ChangeEvent, createRef, type ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import { AvatarEditor, JPEG, STORED_QUALITY } from './AvatarEditor.tsx'

export interface AvatarEditorPanelProps extends BaseProps {
  image?: string | File
  /** Width and height in pixels. */
  size?: number
  /** Shows the slider for the zoom. */
  setScale?: boolean
  /** Shows the slider for the corners. */
  setBorderRadius?: boolean
  borderRadiusValue?: number
  /** Gives the picture as a file's content too. */
  getBlob?: boolean
  /** The picture can't be shown. */
  onLoadFailure?: () => unknown
  /**
   * Without getBlob the first argument is the data address. With it the first is an object with
   * both forms, and the data address follows as the second. The blob is null if the browser can't
   * encode the canvas.
   */
  onSave?: (picture: string | { blob: Blob | null; base64Image: string }, base64Image?: string) => unknown
}

interface AvatarEditorPanelState {
  image?: string | File
  scale: number
  borderRadius?: number
}

/** Frames a picture of a user. Its owner calls `handleSave` to get the result. */
export class AvatarEditorPanel extends BaseComponent<AvatarEditorPanelProps, AvatarEditorPanelState> {
  static override readonly defaultProps: AvatarEditorPanelProps = {
    ...BaseComponent.defaultProps,
    size: 430,
    setBorderRadius: false,
    onSave: () => Promise.resolve(),
  }

  private readonly editor = createRef<AvatarEditor>()

  constructor(props: AvatarEditorPanelProps) {
    super(props)
    // Keeps what the base class has put into state. The borderRadiusValue prop counts only here;
    // after that the slider's value in state rules.
    this.state = { ...this.state, scale: 1, borderRadius: props.borderRadiusValue }
  }

  /**
   * Needs a mounted panel, because it reads the canvas through the editor's ref.
   */
  handleSave = (): void => {
    const { getBlob, onSave } = this.props
    const editor = this.editor.current!
    // A function, so that with getBlob the picture is encoded only once the blob has arrived. JPEG
    // has no transparency, which is why customGetImage fills transparent pixels before it encodes.
    const base64Image = () => editor.customGetImage(JPEG, STORED_QUALITY)
    if (!getBlob) {
      onSave!(base64Image())
      return
    }
    // The browser calls back later, so handleSave has already returned when onSave runs.
    editor.getBlobImage(
      (blob) => {
        const picture = base64Image()
        onSave!({ blob, base64Image: picture }, picture)
      },
      JPEG,
      STORED_QUALITY,
    )
  }

  handleScale = ({ target }: ChangeEvent<HTMLInputElement>): void => {
    // An input's value is text even for a range, and the editor and the sum in render need a
    // number.
    this.setState({ scale: Number.parseFloat(target.value) })
  }

  handleBorderRadius = ({ target }: ChangeEvent<HTMLInputElement>): void => {
    this.setState({ borderRadius: Number.parseInt(target.value, 10) })
  }

  /** Always the same function: the editor loads its picture anew for another one. */
  private readonly handleLoadFailure = (): void => void this.props.onLoadFailure?.()

  override render(): ReactNode {
    const { size, setScale, setBorderRadius, image = InitialsAvatar.getCachedAvatarPath() } = this.props
    // The fallback keeps the slider controlled and its percentage a number when no radius was
    // given.
    const { scale, borderRadius = 0 } = this.state
    const { zoom, borderRadius: corners } = lang.user.avatar
    // The --v property is the slider's position in percent of its range. A scale of 1 gives (1 -
    // 0.5) / 1.5, about 33%, and a radius of 110 gives 110 / 220, or 50%. These figures repeat min
    // and max, so they must change together.
    return (
      <div className="ov-avatar-editor">
        <AvatarEditor
          ref={this.editor}
          image={this.state.image ?? image}
          width={size}
          height={size}
          border={0}
          scale={scale}
          borderRadius={borderRadius}
          onLoadFailure={this.handleLoadFailure}
        />
        {setScale && (
          <label>
            {zoom}:{' '}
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
        )}
        {setBorderRadius && (
          <label>
            {corners}:{' '}
            <input
              className="ov-range border"
              style={{ '--v': `${(borderRadius / 220) * 100}%` } as object}
              type="range"
              min={0}
              max={220}
              step={10}
              value={borderRadius}
              onChange={this.handleBorderRadius}
            />
          </label>
        )}
      </div>
    )
  }
}
