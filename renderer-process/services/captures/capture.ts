import type { CaptureService, FilmstripService } from '#main-process/services/captures/captures.ts'
import { host } from '../../host.ts'

/** Still pictures of the screen and its windows. */
export const capture = host.service<CaptureService>('capture')

/** The saved captures, which main knows by their file names. */
export const filmstripService = host.service<FilmstripService>('filmstrip')
