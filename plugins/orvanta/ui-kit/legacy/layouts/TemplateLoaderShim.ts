// Kept for its names: nothing in the product uses this file.

import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

/** Answers code from before views had their templates with them. */
export const TemplateLoaderShim = {
  load(name: string, config?: unknown): void {
    ErrorLog.error('ui-core/main load no longer supported', name, config)
  },

  /** Keeps a template in the page, where it is found by its id. */
  template(content: string, id: string): void {
    const script = document.createElement('script')
    script.type = 'text/x-template'
    script.id = id.replace('#', '')
    script.textContent = content
    document.body.append(script)
  },
}
