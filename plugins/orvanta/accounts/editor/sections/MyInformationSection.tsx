/*
 * Shows a student a few read-only facts, and lets everyone else edit picture, names, title, start
 * year and biography. The editable fields get their current and stored values from textOf and
 * valuesOf, and report changes by name through the section form.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { AvatarChooser } from '../../profile/AvatarChooser.tsx'
import { AccountDropdownField, toOptions } from '../fields/choiceFields.tsx'
import { AccountTextAreaField, AccountTextField, ReadOnlyField } from '../fields/textFields.tsx'
import { FIRST_START_YEAR, PROFILE_CHOICES } from '../profileRules.ts'
import { type SectionProps, textOf, valuesOf } from './section.ts'

export const MyInformationSection = observer(function MyInformationSection({ store }: SectionProps) {
  const { fieldLabels: labels, choices } = lang.user.editAccount
  const { firstName, lastName, email } = store.profileClone
  // Both views show the login name, which comes from the signed-in user and not from the profile.
  const userName = (
    <ReadOnlyField label={labels.userNameLabel} value={UserStore.user?.userLoginId} hint={labels.schoolKeepsHint} />
  )
  // Nothing registers with the form in this branch. That agrees with getEditSectionsTree, which
  // gives this section no action buttons for those who aren't staff.
  if (UserStore.isStudent()) {
    return (
      <div className="ov-section-form__pairs">
        <ReadOnlyField label={labels.firstNameLabel} value={firstName} />
        <ReadOnlyField label={labels.lastNameLabel} value={lastName} />
        {userName}
      </div>
    )
  }
  // The name that a field reports need not be the property it reads: staffTitle is read from
  // professionalTitle.id. A profile without a title yields undefined, which the dropdown shows as
  // its empty row.
  return (
    <>
      <AvatarChooser profile={store.profile ?? {}} canEdit useCamera useStock onChange={store.handleInputChange} />
      <div className="ov-section-form__pairs">
        <AccountTextField {...textOf(store, 'firstName')} label={labels.firstNameLabel} autoComplete="given-name" />
        <AccountTextField {...textOf(store, 'lastName')} label={labels.lastNameLabel} autoComplete="family-name" />
        {userName}
        <ReadOnlyField label={labels.emailLabel} value={email} hint={labels.schoolKeepsHint} />
        <AccountDropdownField
          name="staffTitle"
          label={labels.staffTitleLabel}
          options={toOptions(PROFILE_CHOICES.staffTitles, choices.staffTitles)}
          {...valuesOf(store, (profile) => profile.professionalTitle?.id)}
        />
        <AccountDropdownField
          name="roleStartYear"
          label={labels.roleStartYearLabel}
          options={listYears()}
          {...valuesOf(store, (profile) => profile.roleStartYear)}
        />
      </div>
      <AccountTextAreaField {...textOf(store, 'bio')} label={labels.bioLabel} />
    </>
  )
})

/**
 * Lists the years from the current one down to FIRST_START_YEAR. The + 1 keeps both ends: in 2025
 * the length is 2025 - 1960 + 1 = 66, and the last entry is 2025 - 65 = 1960. The ids are numbers,
 * and the dropdown compares strictly, so the stored year must be a number too.
 */
function listYears() {
  const thisYear = new Date(schoolNow()).getFullYear()
  return Array.from({ length: thisYear - FIRST_START_YEAR + 1 }, (_, age) => ({
    id: thisYear - age,
    name: thisYear - age,
  }))
}
