/*
 * Edits where a member of staff works, what they teach and how their classroom is equipped.
 * Reference lists are loaded on the side, and the fields show as busy until theirs arrive. The
 * states depend on the country chosen in the profile's working copy, so a change there decides
 * which list is asked for. Values are read from the store through valuesOf, and changes go back
 * under the names of the fields.
 */
import { observer } from 'mobx-react-lite'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { sortByBuiltInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ReferenceDataService } from '#foundation/services/ReferenceDataService.ts'
import { StatesService } from '#foundation/services/StatesService.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { FormError } from '../../passwords/FormError.tsx'
import { YES } from '../changeProfile.ts'
import {
  AccountDropdownField,
  AccountMultiselectField,
  AccountRadioGroupField,
  toOptions,
} from '../fields/choiceFields.tsx'
import { AccountTextField } from '../fields/textFields.tsx'
import { LOCATION_TEXTS, PROFILE_CHOICES } from '../profileRules.ts'
import { type SectionProps, valuesOf } from './section.ts'

/**
 * A non-empty text, so that a "no" stays distinct from '', which means unanswered.
 */
const NO = '0'

/**
 * Loads the three lists together. If one request fails the whole load fails, and a retry asks for
 * all of them again. The functions are taken off the service and called without it, so they must
 * not rely on `this`.
 */
async function loadLists() {
  const { getAllSubjects, reallyGetAllEducationLevels, getAllCountries } = ReferenceDataService
  const [subjects, grades, countries] = await Promise.all([
    getAllSubjects(),
    reallyGetAllEducationLevels(),
    getAllCountries(),
  ])
  // Subjects and countries are sorted by name, while the grades keep the order in which they came.
  return { subjects: sortByBuiltInName(subjects), grades, countries: sortByBuiltInName(countries) }
}

export const SchoolClassroomSection = observer(function SchoolClassroomSection({ store }: SectionProps) {
  const { fieldLabels: labels, choices, toasters } = lang.user.editAccount
  const lists = useLoaded('lists', loadLists)
  const countryId = store.profileClone.location?.country?.id ?? ''
  // The country's id serves as the key of the load. Without a country no request is made and there
  // are no states.
  const states = useLoaded(countryId, () => (countryId ? StatesService.getStates(countryId) : undefined))
  // Only the first failure is shown, the lists before the states. If both failed, the button
  // reloads the lists, and the states' failure shows once the lists no longer report one.
  const failed = [lists, states].find(({ hasFailed }) => hasFailed)
  // The state dropdown exists only for a country with states. When it goes, its hook removes it
  // from the form's report, so it can't hold the section dirty or invalid. The subjects rely on
  // the multiselect's default text property 'title', while the grades name theirs.
  return (
    <>
      {failed && (
        <div className="ov-section-form__line">
          <FormError text={toasters.listsFailed} />
          <Button text={lang.drive.list.retry} action={failed.reload} />
        </div>
      )}
      <AccountDropdownField
        name="teachingLevel"
        label={labels.workplaceLabel}
        options={toOptions(PROFILE_CHOICES.workplaces, choices.workplaces)}
        {...valuesOf(store, (profile) => profile.workLocationType?.id)}
      />
      <AccountMultiselectField
        name="subjects"
        label={labels.subjectsLabel}
        options={lists.value?.subjects}
        {...valuesOf(store, (profile) => profile.subjects)}
      />
      <AccountMultiselectField
        name="staffEducationLevels"
        label={lang.userProfile.gradeLevelsLabel}
        options={lists.value?.grades}
        textField="name"
        {...valuesOf(store, (profile) => profile.educationLevels)}
      />
      <h3>{labels.classroomHeading}</h3>
      <ClassroomAnswers store={store} />
      <h3>{labels.placeHeading}</h3>
      <div className="ov-section-form__pairs">
        <AccountDropdownField
          name="countryId"
          label={labels.countryLabel}
          options={lists.value?.countries}
          {...valuesOf(store, (profile) => profile.location?.country?.id)}
        />
        {Boolean(states.value?.length) && (
          <AccountDropdownField
            name="stateId"
            label={labels.stateLabel}
            options={states.value}
            {...valuesOf(store, (profile) => profile.location?.state?.id)}
          />
        )}
        {(['city', 'postalCode'] as const).map((name) => (
          <AccountTextField
            key={name}
            name={name}
            label={labels[`${name}Label`]}
            validation={LOCATION_TEXTS[name]}
            {...valuesOf(store, (profile) => profile.location?.[name])}
          />
        ))}
      </div>
    </>
  )
})

const ClassroomAnswers = observer(function ClassroomAnswers({ store }: SectionProps) {
  const { fieldLabels: labels, choices } = lang.user.editAccount
  const deviceTypes = toOptions(PROFILE_CHOICES.deviceTypes, choices.deviceTypes)
  // The first argument is the name under which the change is reported, the second the classroom
  // property that is read and whose label is shown. They differ, as in 'timeSpendWithStudents' and
  // 'sameClass', so both must be kept in step with the store.
  const yesOrNo = (name: string, field: 'sameClass' | 'randomDevice' | 'bringDevice') => (
    <AccountRadioGroupField
      name={name}
      label={labels[`${field}Label`]}
      options={[
        { id: YES, name: lang.elementModal.yesLabel },
        { id: NO, name: lang.elementModal.noLabel },
      ]}
      {...valuesOf(store, ({ classroom }) => toAnswer(classroom?.[field]))}
    />
  )
  // The profile holds the device types as one text with semicolons, while the multiselect wants
  // options. 'PHONE;LAPTOP' is split and picks the LAPTOP and PHONE options, in the order of the
  // list. Without a stored text nothing is picked. The field's own onChange reports bare ids
  // instead of the option records that the section's would get.
  return (
    <>
      {yesOrNo('timeSpendWithStudents', 'sameClass')}
      <AccountRadioGroupField
        name="deviceAllocation"
        label={labels.deviceAllocationLabel}
        options={toOptions(PROFILE_CHOICES.deviceAllocations, choices.deviceAllocations)}
        {...valuesOf(store, ({ classroom }) => classroom?.deviceAllocation?.code)}
      />
      {yesOrNo('deviceSelection', 'randomDevice')}
      {yesOrNo('ownDevice', 'bringDevice')}
      <AccountMultiselectField
        name="deviceTypes"
        label={labels.deviceTypesLabel}
        options={deviceTypes}
        textField="name"
        {...valuesOf(store, ({ classroom }) =>
          deviceTypes.filter(({ id }) => classroom?.deviceTypes?.split(';').includes(id)),
        )}
        onChange={(chosen) => store.handleInputChange({ name: 'deviceTypes', value: chosen.map(({ id }) => id) })}
      />
    </>
  )
})

/**
 * Keeps three cases apart: undefined gives '' and leaves both answers unticked, while false gives
 * NO. Testing only for truth would show an unanswered question as a "no".
 */
function toAnswer(isSo: boolean | undefined): string {
  if (isSo === undefined) return ''
  return isSo ? YES : NO
}
