import type { Stroke } from '#common/shell/recognition/strokes.ts'
import { hwr } from './hwr.ts'

export interface RecognitionRequest {
  folder: string
  locale: string
  strokes: Stroke[]
  isMath: boolean
}

/** The program of the thread that reads handwriting. Answers with the candidates, best first. */
export default async function recognise({ folder, locale, strokes, isMath }: RecognitionRequest): Promise<string[]> {
  const engine = hwr(folder)
  engine.setLocale(locale)
  return isMath ? [await engine.recogniseMath(strokes)].filter(Boolean) : engine.recogniseText(strokes)
}
