/*
 * Shows the pickers and the property form parts as live samples, keyed by component name. A sample
 * gets `log`, which turns a name into a handler that records what it is called with. Components
 * that need an owner are wrapped in small ones that hold the value in state and hand it back;
 * `kept` and `taxonomy` build these for the property pickers. The others only pass their events to
 * the log.
 */
import { type ComponentType, useState } from 'react'
import type { StandardItem } from '#foundation/records/Standard.ts'
import { Button } from '../elements/buttons/Button.tsx'
import { Form } from '../elements/form/Form.tsx'
import type { Gallery, Sample } from '../gallery/gallery.ts'
import { DatePicker } from './dates/DatePicker.tsx'
import { GradeLevelPicker, LanguagePicker, RegionPicker, SubjectPicker } from './plain/plainPickers.tsx'
import { TagPicker } from './plain/TagPicker.tsx'
import { CollegeReadiness } from './properties/CollegeReadiness.tsx'
import type { PropertyPickerProps } from './properties/createPropertyPicker.tsx'
import { PropertiesFooter } from './properties/PropertiesFooter.tsx'
import { PropertiesModal } from './properties/PropertiesModal.tsx'
import {
  AssessmentTypeComboBox,
  BloomsDropDown,
  BloomsSubCategoryMultiSelect,
  CountriesMultiSelect,
  DepthOfKnowledgeDropDown,
  DepthOfKnowledgeSubCategoryMultiSelect,
  GradeLevelsMultiselect,
  LanguageCombobox,
  RegionsMultiselect,
  StandardsSetDropdown,
  StandardsSubsetDropdown,
  SubjectsCombobox,
} from './properties/propertyPickers.ts'
import { TagsMultiselect } from './properties/TagsMultiselect.tsx'
import { StandardsList } from './standards/StandardsList.tsx'
import { StandardsListItem } from './standards/StandardsListItem.tsx'
import { StandardsPanel } from './standards/StandardsPanel.tsx'
import { StandardsPicker } from './standards/StandardsPicker.tsx'

/**
 * 640 pixels wide, or the full width of a narrower parent.
 */
const WIDE = { width: 'min(100%, 640px)' }
const MAGNETS = { id: 'magnets', code: 'SCI.3.1', standardText: 'Find out what a magnet pulls, and through what.' }
/**
 * Shortens a list of standards to its codes for the log: `SCI.3.1` and `SCI.5.2` become "SCI.3.1
 * SCI.5.2".
 */
const codesOf = (standards: StandardItem[]) => standards.map(({ code }) => code).join(' ')

/** A picker whose owner keeps what it reports. */
const kept = (Picker: ComponentType<PropertyPickerProps>, id: string, label = ''): Sample =>
  function Kept({ log }) {
    // Typed as unknown because one wrapper serves pickers that may report different kinds of
    // value.
    const [value, setValue] = useState<unknown>('')
    // The form logs under its own name, which shows whether a change in the picker also reaches
    // the form around it.
    return (
      <Form formDidChange={log('form')}>
        <Picker id={id} label={label} value={value} onChange={setValue} />
      </Form>
    )
  }

/**
 * Two pickers that depend on each other: the category chosen in the first is passed to the second
 * as `taxonomyCategoryId`.
 */
const taxonomy = (
  Category: typeof BloomsDropDown,
  SubCategories: typeof BloomsSubCategoryMultiSelect,
  id: string,
): Sample =>
  function Taxonomy({ log }) {
    const [categoryId, setCategoryId] = useState('')
    const [parts, setParts] = useState<unknown>([])
    const handleCategory = (category: unknown) => {
      // The category picker reports the whole item, but takes only the id back as `selectedItem`.
      setCategoryId((category as { id: string }).id)
      // Parts chosen under the former category don't belong to the new one, so they go in the same
      // update.
      setParts([])
    }
    return (
      <Form formDidChange={log('form')}>
        <Category id={id} selectedItem={categoryId} onChange={handleCategory} />
        <SubCategories id={`${id}-parts`} taxonomyCategoryId={categoryId} value={parts} onChange={setParts} />
      </Form>
    )
  }

/**
 * Samples with state are named functions or come from the two makers above, since hooks have to
 * run inside a component.
 */
const gallery: Gallery = {
  GradeLevelPicker: ({ log }) => <GradeLevelPicker aria-label="Grades" onChange={log('onChange')} />,
  // Pickers built on the combobox are heard through `onSelect`, those built on the multiselect
  // through `onChange`.
  LanguagePicker: ({ log }) => <LanguagePicker aria-label="Language" onSelect={log('onSelect')} />,
  RegionPicker: ({ log }) => <RegionPicker aria-label="Countries" onChange={log('onChange')} />,
  SubjectPicker: ({ log }) => <SubjectPicker aria-label="Subject" onSelect={log('onSelect')} />,
  // The text is read as two tags. The value never changes here, so the picker goes on with its own
  // list after an edit.
  TagPicker: ({ log }) => <TagPicker aria-label="Tags" value="fractions,review" onChange={log('onChange')} />,

  GradeLevelsMultiselect: kept(GradeLevelsMultiselect, 'grade-levels'),
  SubjectsCombobox: kept(SubjectsCombobox, 'subjects', 'Subject'),
  AssessmentTypeComboBox: kept(AssessmentTypeComboBox, 'assessment-type', 'Assessment type'),
  LanguageCombobox: kept(LanguageCombobox, 'languages', 'Language'),
  CountriesMultiSelect: kept(CountriesMultiSelect, 'countries', 'Countries'),
  RegionsMultiselect: kept(RegionsMultiselect, 'regions', 'Regions'),
  StandardsSetDropdown: kept(StandardsSetDropdown, 'standards-set'),
  StandardsSubsetDropdown: kept(StandardsSubsetDropdown, 'standards-subset'),
  BloomsDropDown: ({ log }) => <BloomsDropDown onChange={log('onChange')} />,
  BloomsSubCategoryMultiSelect: taxonomy(BloomsDropDown, BloomsSubCategoryMultiSelect, 'blooms'),
  DepthOfKnowledgeDropDown: ({ log }) => <DepthOfKnowledgeDropDown onChange={log('onChange')} />,
  DepthOfKnowledgeSubCategoryMultiSelect: taxonomy(
    DepthOfKnowledgeDropDown,
    DepthOfKnowledgeSubCategoryMultiSelect,
    'depth',
  ),
  CollegeReadiness: ({ log }) => <CollegeReadiness onTextChange={log('onTextChange')} />,
  TagsMultiselect: function Tags() {
    // New tags and changes to the list arrive separately: `onCreate` brings one text to append,
    // `onChange` the whole list that is left.
    const [tags, setTags] = useState<string[]>([])
    return (
      <TagsMultiselect
        label="Tags"
        value={tags}
        onCreate={(tag) => setTags([...tags, tag])}
        onChange={(left) => setTags(left as string[])}
      />
    )
  },
  PropertiesFooter: ({ log }) => <PropertiesFooter onCancelDidClick={log('cancel')} onSaveDidClick={log('save')} />,
  PropertiesModal: function Window() {
    // The window starts closed. Its exit, "Cancel" and "Save" all just close it, and nothing is
    // stored.
    const [active, setActive] = useState(false)
    const close = () => setActive(false)
    return (
      <>
        <Button text="Properties" action={() => setActive(true)} />
        <PropertiesModal
          active={active}
          headerText="Lesson properties"
          modalProps={{ onExit: close }}
          config={[
            { id: 'standards-tab', title: 'Standards', content: <StandardsPanel /> },
            { id: 'general-tab', title: 'General', content: <StandardsPicker aria-label="Standards" /> },
          ]}
          Footer={<PropertiesFooter onCancelDidClick={close} onSaveDidClick={close} />}
        />
      </>
    )
  },

  // Stands in a form to show what submitting does. The hidden button gives that form a default
  // one, so that Enter in a text field can submit it.
  StandardsPanel: ({ log }) => (
    <form
      style={WIDE}
      onSubmit={(event) => {
        // Without this the browser would send the form and load the page anew.
        event.preventDefault()
        // `log` only makes the handler, hence the second pair of brackets.
        log('submit')()
      }}
    >
      <StandardsPanel onFormChange={(form) => log('onFormChange')(codesOf(form.selectedStandardsList))} />
      <button type="submit" hidden />
    </form>
  ),
  StandardsList: function List() {
    // The list doesn't own its ticks: what it reports has to come back as `selectedList`.
    const [ticked, setTicked] = useState<StandardItem[]>([])
    return <StandardsList searchConfig={{ searchText: 'SCI.5' }} selectedList={ticked} onSelect={setTicked} />
  },
  // `checked` is fixed, so a click reaches the log but changes nothing in the sample's data.
  StandardsListItem: ({ log }) => (
    <ul>
      <StandardsListItem data={MAGNETS} checked onChange={log('onChange')} />
    </ul>
  ),
  // The same picker twice, without a limit and with room for one standard; the log tells them
  // apart as "lesson" and "row".
  StandardsPicker: ({ log }) => (
    <>
      <StandardsPicker aria-label="Standards of the lesson" onChange={(list) => log('lesson')(codesOf(list))} />
      <StandardsPicker
        aria-label="Standard of the row"
        maxSelectedItems={1}
        onChange={(list) => log('row')(codesOf(list))}
      />
    </>
  ),

  DatePicker: function Dates({ log }) {
    // Moments by field name. Only "day" has one, 12 April 2027, so "due" starts empty.
    const [times, setTimes] = useState<Record<string, number | null>>({ day: new Date(2027, 3, 12).getTime() })
    const field = (name: string) => ({
      value: times[name],
      // `time` is null when the field was emptied or its date is out of the limits; that is kept
      // and logged like any other value.
      onChange: (time: number | null) => {
        setTimes({ ...times, [name]: time })
        log(name)(time)
      },
    })
    // "Day" has no `time`, so its limits count as whole days: although `min` is 3 p.m. on 5 April,
    // the 5th can be chosen, and so can the 23rd, but not the 24th.
    return (
      <>
        <DatePicker {...field('due')} label="Due" time />
        <DatePicker
          {...field('day')}
          label="Day"
          min={new Date(2027, 3, 5, 15).getTime()}
          max={new Date(2027, 3, 23).getTime()}
        />
      </>
    )
  },
}

export default gallery
