import { NAMED_COLORS } from '#foundation/utils/readColor.ts'

/** The built-in wallpapers by file. `scripts/draw-wallpapers.ts` makes the files. */
export const WALLPAPERS = Object.entries({
  DropWater: 'drop water',
  Flowers: 'flowers',
  RoadField: 'road field',
  abstractgreen: 'abstract green',
  abstractlines: 'abstract lines',
  fireworks: 'fireworks',
  galaxy: 'galaxy',
  geometricorange: 'geometric orange',
  grass: 'grass',
  greengrass: 'green grass',
  letters: 'letters',
  redboxes: 'red boxes',
  seamlesspaper: 'seamless paper',
  silverbricks: 'silver bricks',
  underwater: 'underwater',
  wateronleaves2: 'water leaf',
  worldmap: 'world map',
}).map(([file, name]) => ({ url: `images/wallpapers/${file}.jpg`, name }))

export const HEX_COLORS = Object.entries({
  '#5FD0BA': 'teal',
  '#7BEAAA': 'mint green',
  '#99FF66': 'neon green',
  '#8CC3E7': 'powder blue',
  '#58DCFD': 'sky blue',
  '#CCA2F6': 'violet',
  '#F9CDF7': 'pink',
  '#EE7C72': 'grapefruit',
  '#F8B853': 'marigold',
  '#F0EA4C': 'chartreuse',
}).map(([url, name]) => ({ url, name }))

export interface Background {
  external: true
  name: string
  thumbnailPath?: string
  color?: string
}

/** Wallpapers and colours for the pickers of backgrounds. @public */
export const BackgroundProvider = {
  /** Of its eight arguments the third is the search text, and the eighth the kind: "color", or wallpapers. */
  async searchBackgroundByCriteria(...criteria: unknown[]): Promise<Background[]> {
    const all: Background[] =
      criteria[7] === 'color'
        ? Object.keys(NAMED_COLORS).map((name) => ({ external: true, color: name, name }))
        : WALLPAPERS.map(({ url, name }) => ({ external: true, thumbnailPath: url, name }))
    return all.filter(({ name }) => name.includes(String(criteria[2] ?? '')))
  },
}
