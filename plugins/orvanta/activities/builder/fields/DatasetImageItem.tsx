/*
 * Draws one button with two roles, decided by whether the cell has a picture: without an id it
 * asks for a picture, with one it shows the thumbnail and asks for removal. It changes nothing
 * itself; the owner acts on the callback and passes the new value.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { thumbUrlFromObjectId } from '../../document/pictureAddresses.ts'

export interface DatasetImageItemProps {
  /** The picture's id. */
  value?: string | null
  /** Names its cell. */
  label: string
  onButtonClick: () => void
  /** The picture is to go. */
  onImageClick: () => void
}

/** The picture of a cell, or the button that adds one. */
export function DatasetImageItem({ value, label, onButtonClick, onImageClick }: DatasetImageItemProps) {
  const { addPicture, removePicture } = lang.activity.builder.table
  // The button holds only icons and an image with an empty alt, so this text is its sole name for
  // screen readers.
  const name = stringFormat(value ? removePicture : addPicture, label)
  return (
    <div className="dataset-image-item">
      <button
        type="button"
        className={value ? 'image-thumb' : 'add-image-button'}
        aria-label={name}
        title={name}
        onClick={value ? onImageClick : onButtonClick}
      >
        {value ? <img src={thumbUrlFromObjectId(value)} alt="" /> : <span className="select-image-icon p-icon-photo" />}
        <span className={value ? 'delete p-icon-times' : 'select-image-icon-add p-icon-plus'} />
      </button>
    </div>
  )
}
