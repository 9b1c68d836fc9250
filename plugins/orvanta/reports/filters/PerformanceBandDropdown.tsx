/*
 * Lets one set of performance bands be chosen from a dropdown. Loading is a hook of its own, so
 * the caller runs `useBandSets` and passes its state in, and the dropdown only shows it as busy,
 * failed or filled.
 */
import { TenantSetupService } from '#accounts/setup/TenantSetupService.ts'
import { type Loaded, useLoaded } from '#foundation/components/useLoaded.ts'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { BandSet } from '#tenant-server/contract/setup.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'

interface PerformanceBandDropdownProps {
  sets: Loaded<BandSet[]>
  value?: BandSet
  onSelect: (set: BandSet) => void
}

export function PerformanceBandDropdown({ sets, value, onSelect }: PerformanceBandDropdownProps) {
  const { bandsLbl, bandsFailed } = lang.report.performance
  return (
    <Field label={bandsLbl} error={sets.hasFailed ? bandsFailed : undefined}>
      {(named) => (
        <DropdownList
          {...named}
          data={sets.value}
          busy={!sets.value && !sets.hasFailed}
          valueField="id"
          textField="title"
          translate={builtInName}
          value={value ?? null}
          onSelect={(set) => onSelect(set as BandSet)}
        />
      )}
    </Field>
  )
}

/** The school's sets of bands, by title. */
export function useBandSets(): Loaded<BandSet[]> {
  // An answer without data becomes an empty list. Left undefined, it would keep the dropdown busy
  // for good, because busy means neither a value nor a failure.
  return useLoaded('bands', async () => (await TenantSetupService.getBands()).data ?? [])
}
