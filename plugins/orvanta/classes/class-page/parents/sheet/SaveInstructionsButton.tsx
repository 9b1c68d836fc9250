/*
 * Offers a button that makes and downloads the parents' sheet. The code for drawing it is loaded
 * on the first click, together with the region. A failure is logged and shown, after which the
 * button can be used again.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { SectionRecord } from '#tenant-server/contract/classes.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DatacenterService } from './DatacenterService.ts'

/** Saves the class's invitation for parents as a PDF. */
export function SaveInstructionsButton({ classDetail }: { classDetail: SectionRecord }) {
  const [isSaving, setSaving] = useState(false)
  const { invitePanel, invitePDF } = lang.class
  const handleClick = async () => {
    // A second click during a save would start another download.
    if (isSaving) return
    setSaving(true)
    try {
      // The three run side by side. A failed import ends in the catch below, whereas a failed
      // region only turns into undefined.
      const [{ PdfExport }, { ParentInstructionsSheet }, region] = await Promise.all([
        import('./PdfExport.tsx'),
        import('./ParentInstructionsSheet.tsx'),
        // The sheet does without its location line.
        DatacenterService.getRegion().catch(() => undefined),
      ])
      await PdfExport.saveAsPdf(`${invitePDF.pdfName}_${classDetail.title}`, ParentInstructionsSheet, {
        classDetail,
        region,
      })
    } catch (error) {
      ErrorLog.error('SaveInstructionsButton -> save', error)
      showError(invitePDF.error)
    }
    // Reached after a failure too, because the catch doesn't throw again.
    setSaving(false)
  }
  return <Button icon="p-icon-download" text={invitePanel.parentPDFinvite} isLoading={isSaving} action={handleClick} />
}
