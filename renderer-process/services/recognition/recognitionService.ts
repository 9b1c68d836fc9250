import { logService } from '#common/LogService.ts'
import type { HandwritingService } from '#main-process/services/recognition/recognitionServices.ts'
import { EVENT_TYPES } from '../../constants/EVENT_TYPES.ts'
import { host } from '../../host.ts'
import { analyticsService } from '../analyticsService.ts'
import { type Annotation, convertAnnotations, visibleStrokes } from './annotations.ts'
import { recogniseShape, type ShapeCandidate } from './recogniseShape.ts'

const handwriting = host.service<HandwritingService>('handwriting')

/** Reads ink. An answer is a list that holds the list of candidates, best first; it is empty when nothing was read. */
class RecognitionService {
  readonly convertAnnotations = convertAnnotations
  /** Until the wheel names one, main takes the teacher's preference. */
  private locale: string | undefined

  /** The candidates are words, or the LaTeX of a formula. */
  async recognizeText(annotations: readonly Annotation[], isMath = false): Promise<string[][]> {
    analyticsService.capture(EVENT_TYPES.RECOGNIZE_TEXT)
    try {
      const candidates = await handwriting.recognise(visibleStrokes(annotations), isMath, this.locale)
      return candidates.length > 0 ? [candidates] : []
    } catch (error) {
      logService.error('recognitionService -> recognizeText', error)
      return []
    }
  }

  recognizeShapes(annotations: readonly Annotation[]): ShapeCandidate[][] {
    analyticsService.capture(EVENT_TYPES.RECOGNIZE_SHAPE)
    const shape = recogniseShape(convertAnnotations(annotations).flat())
    return shape ? [[shape]] : []
  }

  readonly changeDetectionLanguage = (locale: string): void => {
    this.locale = locale
  }
}

export const recognitionService = new RecognitionService()

host.on('recognition-language', recognitionService.changeDetectionLanguage)
