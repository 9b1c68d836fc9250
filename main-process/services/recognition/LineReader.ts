import { readFile } from 'node:fs/promises'
import { env, InferenceSession, Tensor } from 'onnxruntime-web'
import { boundsOf, type Pair, type Stroke } from '#common/shell/recognition/strokes.ts'
import { drawLine, LINE_HEIGHT } from './drawLine.ts'
import type { ModelFiles } from './languagePacks.ts'
import { splitIntoGlyphs } from './layout.ts'

export interface Reading {
  text: string
  /** From 0 to 1. */
  confidence: number
}

/** Whatever is wider, beside its height, is a joined word and no single character. */
const WIDEST_CHARACTER = 1.3

env.wasm.numThreads = 1

/** Has a model that knows print read one line of strokes. */
export class LineReader {
  private readonly session: InferenceSession
  /** By the model's classes: first the blank, last the space. */
  private readonly characters: string[]
  private readonly classes = new Map<RegExp, number[]>()

  static async load({ model, keys }: ModelFiles): Promise<LineReader> {
    const dictionary = (await readFile(keys, 'utf8')).replace(/\r?\n$/, '').split(/\r?\n/)
    const session = await InferenceSession.create(await readFile(model), { logSeverityLevel: 3 })
    return new LineReader(session, ['', ...dictionary, ' '])
  }

  private constructor(session: InferenceSession, characters: string[]) {
    this.session = session
    this.characters = characters
  }

  /** Answers only with characters of the alphabet. A lone one reads better three times in a row. */
  async read(strokes: Stroke[], alphabet: RegExp, squeeze: number): Promise<Reading> {
    const { width, height } = boundsOf(strokes)
    const isLone = width < WIDEST_CHARACTER * height && splitIntoGlyphs(strokes).length === 1
    if (isLone) {
      const shifted = (times: number) =>
        strokes.map((stroke) => stroke.map(([x, y]): Pair => [x + times * (width + height / 3), y]))
      const { text, confidence } = await this.readAsItIs([0, 1, 2].flatMap(shifted), alphabet, squeeze)
      const three = [...text.replaceAll(' ', '')]
      const repeated = three.find((character, place) => three.indexOf(character) < place)
      if (repeated && three.length <= 3) return { text: repeated, confidence }
    }
    return this.readAsItIs(strokes, alphabet, squeeze)
  }

  release(): Promise<void> {
    return this.session.release()
  }

  private async readAsItIs(strokes: Stroke[], alphabet: RegExp, squeeze: number): Promise<Reading> {
    const { pixels, width } = drawLine(strokes, squeeze)
    const channels = new Float32Array(3 * pixels.length)
    for (const channel of [0, 1, 2]) channels.set(pixels, channel * pixels.length)
    const { inputNames, outputNames } = this.session
    const answer = await this.session.run({ [inputNames[0]!]: new Tensor(channels, [1, 3, LINE_HEIGHT, width]) })
    const { data, dims } = answer[outputNames[0]!]!
    // The model's output is of 32-bit numbers, as its input is.
    return this.decode(data as Float32Array, dims[2]!, this.classesOf(alphabet))
  }

  /** Each step along the line votes for one class. Repeats and blanks part the characters, and are no text. */
  private decode(votes: Float32Array, perStep: number, classes: number[]): Reading {
    const found: Array<{ character: string; vote: number }> = []
    let previous = 0
    for (let step = 0; step < votes.length; step += perStep) {
      const best = classes.reduce((one, other) => (votes[step + other]! > votes[step + one]! ? other : one))
      if (best !== 0 && best !== previous) found.push({ character: this.characters[best]!, vote: votes[step + best]! })
      previous = best
    }
    const text = found.map(({ character }) => character).join('')
    return { text: text.trim(), confidence: found.reduce((sum, { vote }) => sum + vote, 0) / (found.length || 1) }
  }

  private classesOf(alphabet: RegExp): number[] {
    const classes =
      this.classes.get(alphabet) ??
      this.characters.flatMap((character, index) => (index === 0 || alphabet.test(character) ? index : []))
    this.classes.set(alphabet, classes)
    return classes
  }
}
