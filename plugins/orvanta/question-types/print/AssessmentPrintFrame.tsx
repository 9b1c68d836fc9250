import { useEffect, useEffectEvent } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { keepLanguage } from '#foundation/rest/keepLanguage.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { PrintFrame } from '#ui-kit/media/PrintFrame.tsx'
import { PRINT_FAILED } from './PrintOption.ts'

const PATH = 'assessment-print'

export interface AssessmentPrintFrameProps {
  isLocalApp?: boolean
  printOption: string
  assessmentId: string
  /** The print has been started or handed over, or has failed and said so. */
  onPrintReady?: () => unknown
}

/** Prints an assessment once: a file through the shell's print window, the school's in a hidden frame. */
export default function AssessmentPrintFrame(props: AssessmentPrintFrameProps) {
  const { isLocalApp, printOption, assessmentId, onPrintReady } = props
  const shell = isLocalApp && DesktopBridge.isDesktopApp() ? DesktopBridge.assessmentService : undefined
  const handleFailure = useEffectEvent((reason: unknown) => {
    ErrorLog.warn('AssessmentPrintFrame -> print', reason)
    showError(lang.core.errors.printFailed)
    onPrintReady?.()
  })
  const handOver = useEffectEvent(async () => {
    if (!shell) return
    await shell.printAssessment({ path: PATH, assessmentId, printOption })
    onPrintReady?.()
  })
  useEffect(() => {
    const hear = ({ data, origin }: MessageEvent) =>
      data === PRINT_FAILED && origin === location.origin && handleFailure(data)
    addEventListener('message', hear)
    handOver().catch((reason) => handleFailure(reason))
    return () => removeEventListener('message', hear)
  }, [])
  if (shell) return null
  // A frame doesn't load the very address of its page.
  const page = keepLanguage(`${location.origin}${location.pathname}?print`)
  return (
    <PrintFrame
      printerUrl={`${page}#!/${PATH}/${assessmentId}/${printOption}/false/`}
      printerWrapperClass="assessment-printer"
      onEntityDidPrint={onPrintReady}
    />
  )
}
