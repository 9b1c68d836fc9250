/*
 * Edits the display name and the choice about emails. Which fields exist depends on the user and
 * the configuration, and a field that isn't rendered has no say in whether the section is valid or
 * dirty.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { AccountCheckboxField } from '../fields/choiceFields.tsx'
import { AccountTextField } from '../fields/textFields.tsx'
import { type SectionProps, textOf } from './section.ts'

/**
 * The email choice is no part of the profile: the store keeps it as a pair, the edited
 * emailOptInPrefClone and the stored emailOptInPref. Where email isn't allowed, a note takes the
 * place of the tick.
 */
export const NotificationsSection = observer(function NotificationsSection({ store }: SectionProps) {
  const labels = lang.user.editAccount.fieldLabels
  return (
    <>
      {!store.userIsPublisher && (
        <AccountTextField
          {...textOf(store, 'displayName')}
          label={labels.displayNameLabel}
          hint={labels.displayNameExplanation}
        />
      )}
      {AppConfig.isCloudEnabled() && (
        <div>
          <h3>{labels.notificationsHeading}</h3>
          {AppConfig.allowEmail() ? (
            <AccountCheckboxField
              name="emailOptIn"
              label={labels.emailTipsLabel}
              checked={store.emailOptInPrefClone}
              originalChecked={store.emailOptInPref}
            />
          ) : (
            <p className="ov-muted">{lang.config.tree.noMail}</p>
          )}
        </div>
      )}
    </>
  )
})
