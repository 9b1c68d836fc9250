import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { NewComponent } from '../../model/Component.ts'
import { type RecognisedShape, ShapePaths } from '../geometry/ShapePaths.ts'
import type { StrokeComponent } from './Brush.ts'
import type { PenAttributes } from './penAttributes.ts'
import type { Stroke } from './strokes.ts'

/**
 * The shape that a stroke stands for, or none if the shell's service sees none in it. Where nobody could look at it,
 * there is no list at all, and the stroke is ink like any other.
 */
export function recognizeShape(stroke: StrokeComponent, pen: PenAttributes): NewComponent[] | undefined {
  const service = DesktopBridge.recognitionService
  if (!service?.recognizeShapes) return undefined
  try {
    const candidate: RecognisedShape = Object(firstCandidate(service.recognizeShapes([stroke])))
    return candidate.primitives?.length
      ? [ShapePaths.createShapeComponentModelFromHWR(candidate, stroke.styles, pen)]
      : []
  } catch (error) {
    ErrorLog.error('recognizeShape', error)
    return undefined
  }
}

/** The words or the LaTeX of some handwriting; nothing when it can't be read. */
export async function recognizeText(strokes: readonly Stroke[], isMath: boolean): Promise<string | undefined> {
  try {
    const text = firstCandidate(await DesktopBridge.recognitionService?.recognizeText(strokes, isMath))
    return (typeof text === 'string' && text.trim()) || undefined
  } catch (error) {
    ErrorLog.error('recognizeText', error)
    return undefined
  }
}

/** The service answers a list that holds the list of its candidates, best first. */
function firstCandidate(answer: unknown): unknown {
  return Array.isArray(answer) && Array.isArray(answer[0]) ? answer[0][0] : undefined
}
