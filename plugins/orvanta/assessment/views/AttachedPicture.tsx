import './views.css'
import { lang } from '#foundation/locale/lang.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'

export interface AttachedPictureProps {
  url: string
  /** Without it the picture can't be removed. */
  onRemove?: () => unknown
}

/** The picture of a question or an option. */
export function AttachedPicture({ url, onRemove }: AttachedPictureProps) {
  const texts = lang.assessmentQuestionInstructions
  return (
    <div className="ov-attached-picture">
      <img src={FetchClient.reconstitueUrl(url)} alt={texts.picture} draggable={false} />
      {onRemove && <Button icon="p-icon-trash-o" tooltip={texts.removePicture} action={() => onRemove()} />}
    </div>
  )
}
