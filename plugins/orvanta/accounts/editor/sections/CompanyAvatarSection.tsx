/*
 * Lets a publisher choose a picture and edit the public name shown with it. The chooser reads the
 * store's profileClone and sends its changes straight to handleInputChange, while the name goes
 * through the section form around it.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { AvatarChooser } from '../../profile/AvatarChooser.tsx'
import { AccountTextField } from '../fields/textFields.tsx'
import { type SectionProps, textOf } from './section.ts'

export const CompanyAvatarSection = observer(function CompanyAvatarSection({ store }: SectionProps) {
  const { publicDisplayLabel, publicDisplayHint } = lang.user.editAccount.fieldLabels
  return (
    <>
      <AvatarChooser
        avatarCls="publisher-logo"
        canEdit
        profile={store.profileClone}
        onChange={store.handleInputChange}
      />
      <AccountTextField {...textOf(store, 'publicName')} label={publicDisplayLabel} hint={publicDisplayHint} />
    </>
  )
})
