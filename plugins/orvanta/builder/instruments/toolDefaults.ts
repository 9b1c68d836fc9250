/** What a new tool component starts with. `svg` is the key of its drawing. */
export interface ToolDefaults {
  toolType: string
  svg?: string
  properties?: Readonly<Record<string, unknown>>
}

const instrument = (toolType: string, properties?: ToolDefaults['properties']): ToolDefaults => ({
  toolType,
  svg: `media/ui-tools/tool/${toolType}.svg`,
  properties,
})

export const TOOL_DEFAULTS = {
  Calculator: { toolType: 'calculator' },
  Compass: instrument('compass'),
  Protractor: instrument('protractor', { protractorType: 'half', drawFullArc: false }),
  Ruler: instrument('ruler', { showMetric: true, showStandard: true }),
  SetSquare: instrument('setSquare'),
} satisfies Record<string, ToolDefaults>
