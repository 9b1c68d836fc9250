export interface NineSliceConfig {
  top: number
  left: number
  right: number
  bottom: number
}

export interface PictureEntry<Key extends string = string> {
  KEY: Key
  SPRITE: Key
  /** The file's name, its own size, and for one that stretches the rim that keeps its size: all in pixels. */
  FILE_DATA: { image: string; width: number; height: number; nineSliceConfig?: NineSliceConfig }
}

/** Makes the entries of pictures that are given by size and rim. Each file is called after its key. */
export function pictureTable<Key extends string>(
  sizes: Record<Key, [width: number, height: number, rim?: number]>,
): { readonly [K in Key]: PictureEntry<K> } {
  const entries = Object.entries<[number, number, number?]>(sizes).map(([key, [width, height, rim]]) => {
    const image = `${key.toLowerCase().replaceAll('_', '-')}.svg`
    const slices = rim && { nineSliceConfig: { top: rim, left: rim, right: rim, bottom: rim } }
    return [key, { KEY: key, SPRITE: key, FILE_DATA: { image, width, height, ...slices } }]
  })
  return Object.fromEntries(entries)
}
