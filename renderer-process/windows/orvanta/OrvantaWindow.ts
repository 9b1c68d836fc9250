import type { WebAppWindowService } from '#main-process/windows/orvanta/orvanta.ts'
import { host } from '../../host.ts'

/** The windows of the web application, which main opens. */
export const OrvantaWindow = host.service<WebAppWindowService>('web-app-windows')
