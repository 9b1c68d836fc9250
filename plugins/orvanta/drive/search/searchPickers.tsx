/*
 * Supplies the dropdowns of the search filter: one for the source, and multiple-choice ones for
 * languages and types of resources. `ProviderDropdown` turns its flags into a comma-separated text
 * of source types, which the picker hands to `loadSources` as its context. The table at the end
 * makes them available by name.
 */
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { compareNames } from '#foundation/locale/compareNames.ts'
import { refCodeService } from '#foundation/services/RefCodeService.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { createOlderPicker } from '#ui-kit/legacy/pickers/createOlderPicker.tsx'
import { createReferencePicker } from '#ui-kit/pickers/createReferencePicker.tsx'
import { labelOfType } from '../list/itemLabels.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { loadSources, type Source } from './sources.ts'

const { USER_DRIVE, USER_COMMUNITY, TENANT_COMMUNITY, USER_REPO, MICRO_COMMUNITY } = SOURCE_TYPES

async function readResourceTypes() {
  const types = await ResourceProviderService.getResourceType()
  // A type without a label shows its id. Sorting comes after labelling, so the order follows the
  // text that the user reads.
  return types.map((id) => ({ id, text: labelOfType(id) ?? id })).sort((a, b) => compareNames(a.text, b.text))
}

/**
 * The text "A,B" is split back into types A and B here; `false` asks for the sources without those
 * of the web.
 */
const SourcePicker = createReferencePicker<Source>({
  list: { source: (types = '') => loadSources(types.split(','), false) },
  control: DropdownList,
  textField: 'text',
  valueField: 'id',
})

interface ProviderDropdownProps {
  id?: string
  'aria-label'?: string
  /** The id of the chosen source. */
  value?: string
  onChange: (source: Source) => unknown
  /** Offers the communities of other servers. */
  includeResourcePack?: boolean
  /** Offers the user's repositories. */
  includeFreeSite?: boolean
}

/** The sources that can be searched by filter. */
export function ProviderDropdown({
  includeResourcePack = true,
  includeFreeSite = true,
  onChange,
  ...props
}: ProviderDropdownProps) {
  // A flag that is off leaves `false` in the list, which is filtered out before joining.
  const types = [
    USER_DRIVE,
    USER_COMMUNITY,
    MICRO_COMMUNITY,
    includeResourcePack && TENANT_COMMUNITY,
    includeFreeSite && USER_REPO,
  ]
  // `join()` puts commas between the types, as the split in `SourcePicker` expects. A text also
  // stays equal from one render to the next, which a new array would not.
  return (
    <SourcePicker {...props} context={types.filter(Boolean).join()} onChange={(source) => onChange(source as Source)} />
  )
}

/** The pickers of the advanced search, by the names that the older screens know them by. */
export const searchPickers = {
  'ov-language-multiselect': createOlderPicker('ov-language-multiselect', {
    list: { source: refCodeService.getLanguages, isShared: true },
    textField: 'name',
    isMultiple: true,
  }),
  'ov-resourcetype-provider-multiselect': createOlderPicker('ov-resourcetype-provider-multiselect', {
    list: { source: readResourceTypes, isShared: true },
    textField: 'text',
    isMultiple: true,
  }),
  'ov-resource-provider-combobox': ProviderDropdown,
}
