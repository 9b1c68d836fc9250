/*
 * Draws a button that opens an image picker through the prompt function from PromptContext, and
 * passes the address of the chosen picture to onChoose.
 */
import { useContext } from 'react'
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { PromptContext } from '../detail/PromptContext.ts'
import { ImagePickerFlyout } from '../older/ImagePickerFlyout.ts'

/** Gives the address of a picture from the drive. */
export function ChooseImageButton({ onChoose }: { onChoose: (url: string) => void }) {
  const prompt = useContext(PromptContext)
  // The formatted address goes before the plain one. A choice without an item or without an
  // address is ignored, so onChoose never gets an empty string.
  const onResourceDidSelect = ({ item }: { item?: ListedItem }) => {
    const address = item?.formattedURL || item?.url
    if (address) onChoose(Environment.getMappedURL(address))
  }
  const open = () => {
    // Each click makes a new picker, so a handler is bound once to each and one choice isn't
    // reported twice.
    const picker = new ImagePickerFlyout()
    picker.bind(picker.EVENTS.RESOURCE_SELECTED, onResourceDidSelect)
    prompt(picker)
  }
  return (
    <Button
      wrapperCls="ov-bank-choose"
      icon="p-icon-photo"
      text={lang.assessment.activityPanel.labelAnImage.chooseImgBtnLbl}
      action={open}
    />
  )
}
