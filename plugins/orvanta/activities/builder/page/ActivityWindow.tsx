/*
 * Offers the builder's two sets of choices, game templates and library pictures, inside a shared
 * modal frame. The page decides which window is visible and passes the present choice as value; a
 * click only reports the chosen item, and closing is left to the page.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Modal } from '#ui-kit/modals/Modal.tsx'
import { ACTIVITY_LIBRARY, type LibraryImage } from '../../assets/ACTIVITY_LIBRARY.ts'
import { listTemplates } from './ACTIVITY_TEMPLATES.ts'

export interface ActivityWindowProps {
  title: string
  visible: boolean
  onClose: () => void
  children: ReactNode
}

/** A large window of choices over the builder. */
export function ActivityWindow({ title, visible, onClose, children }: ActivityWindowProps) {
  return (
    <Modal wrapperCls="ov-activity-window" showHeader headerText={title} active={visible} onClose={onClose}>
      {children}
    </Modal>
  )
}

/**
 * The template whose type equals value is marked as current; with an undefined value none is. The
 * current one can still be clicked, and the page then merely closes the window.
 */
export function ActivityTemplateSelector(props: { value?: string; onTemplateSelect: (type: string) => void }) {
  return (
    <div className="ov-activity-choices mod-templates">
      {listTemplates().map(({ type, thumbnail, title, description }) => (
        <button
          key={type}
          type="button"
          aria-current={type === props.value}
          onClick={() => props.onTemplateSelect(type)}
        >
          <img className="ov-game-icon" src={thumbnail} alt="" />
          <strong>{title}</strong> <span>{description}</span>
        </button>
      ))}
    </div>
  )
}

/**
 * Pictures that aren't active are left out, so an activity that uses one shows no current choice
 * here. Its value stays as it is until another picture is clicked.
 */
export function ActivityLibraryImageList(props: {
  value?: string | null
  onImageClick: (image: LibraryImage) => void
}) {
  const { IMAGES, PATH } = ACTIVITY_LIBRARY
  return (
    <div className="ov-activity-choices mod-pictures">
      {IMAGES.filter(({ active }) => active).map((image) => (
        <button
          key={image.id}
          type="button"
          aria-current={image.id === props.value}
          onClick={() => props.onImageClick(image)}
        >
          <img src={PATH + image.thumbnail} alt="" loading="lazy" />
          <span>{lang.activity.builder.designer.activityLibraryWindow.scenes[image.scene]}</span>
        </button>
      ))}
    </div>
  )
}
