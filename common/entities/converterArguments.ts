import type { Size } from '#host/types.ts'

/** The command line with which the flipchart converter writes an archive of cards of this size. */
export function converterArguments(
  paths: { source: string; archive: string; workFolder: string },
  card: Size,
): string[] {
  return [
    ...['--userId', 'klp818'],
    ...['--flipchart', paths.source],
    ...['--orvanta', paths.archive],
    ...['--tmpDir', paths.workFolder],
    ...['--width', String(card.width)],
    ...['--height', String(card.height)],
  ]
}
