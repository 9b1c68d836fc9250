/*
 * Wraps the usual card view in an element that takes dropped files. While files are dragged over
 * it, each event is checked against the props and the current move, and hovering is kept in state
 * for the highlight. A drop clears that state, is checked again, and then goes either to the
 * desktop app or, as a picture, to the card through its component event handler.
 */
import clsx from 'clsx'
import type { DragEvent, ReactNode } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { comingEdits } from '../../../editing/comingEdits.ts'
import { CardView } from '../CardView.tsx'
import { CARD_VIEW_MODE } from '../modes.ts'
import { addDroppedPicture } from './addDroppedPicture.ts'
import type { RendererProps } from './CardRendererFactory.ts'

const PICTURE_TYPES = ['image/bmp', 'image/gif', 'image/jpeg', 'image/png']

/** The card in the builder. A picture file may be dropped on it. */
export class BuilderCardRenderer extends CardView<RendererProps, { isHovered: boolean }> {
  static override readonly defaultProps: RendererProps = {
    mode: CARD_VIEW_MODE.BUILDER,
    editable: true,
    textEditable: true,
    contextMenuEnable: true,
    actionIndicatorEnable: true,
    annotateEnable: false,
    interactiveEnable: false,
  }

  override state = { isHovered: false }

  /**
   * Refuses when dropping is disabled, while `moving` isn't empty, or when what is dragged holds
   * no files, such as selected text.
   */
  handleCanReceiveDrop(item?: Pick<DataTransfer, 'types'>): boolean {
    return Boolean(this.props.enableDrop && this.moving.isEmpty && item?.types.includes('Files'))
  }

  async handleDrop(files: readonly File[]): Promise<void> {
    const [file] = files
    if (!file) return
    // The desktop app gets every file. Elsewhere only the first counts: a PNG before a PDF is
    // added, but a PDF before a PNG adds nothing.
    if (DesktopBridge.isDesktopApp()) for (const one of files) DesktopBridge.lessonService?.handleLocalDropFile(one)
    else if (PICTURE_TYPES.includes(file.type))
      await comingEdits.note(addDroppedPicture(file, this.card.id, this.handleComponentEvent))
  }

  private readonly handleDragOver = (event: DragEvent): void => {
    if (!this.handleCanReceiveDrop(event.dataTransfer)) return
    // Without this the browser wouldn't allow a drop here.
    event.preventDefault()
    event.dataTransfer.dropEffect = 'copy'
    if (!this.state.isHovered) this.setState({ isHovered: true })
  }

  private readonly handleFilesDidDrop = (event: DragEvent): void => {
    this.setState({ isHovered: false })
    if (!this.handleCanReceiveDrop(event.dataTransfer)) return
    event.preventDefault()
    void this.handleDrop([...event.dataTransfer.files])
  }

  override render(): ReactNode {
    const { enableDrop } = this.props
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: the tool bar inserts pictures too
      <div
        className={clsx('card-render-container', enableDrop && 'upload-card', this.state.isHovered && 'card-drop-zone')}
        onDragOver={this.handleDragOver}
        onDragLeave={() => this.setState({ isHovered: false })}
        onDrop={this.handleFilesDidDrop}
      >
        {super.render()}
      </div>
    )
  }
}
