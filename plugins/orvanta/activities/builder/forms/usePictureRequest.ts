import { useRef } from 'react'
import { deepcopy } from '#foundation/utils/deepcopy.ts'
import type { PictureKind } from './DatasetConfig.ts'
import { modifyValueByPath } from './modifyValueByPath.ts'
import type { FormProps } from './TemplateForm.tsx'

/** Asks the page for a picture, and stores its id at a path of the blob as that is by then. */
export function usePictureRequest(form: FormProps): (kind: PictureKind, path: string) => void {
  const latest = useRef(form)
  latest.current = form
  return (kind, path) => {
    const ask = kind === 'IMAGE' ? form.onRequestImage : form.onRequestActivityImage
    ask((id) => {
      const blob = deepcopy(latest.current.blob)
      modifyValueByPath(blob, path, id)
      latest.current.onChange(blob)
    })
  }
}
