import type { BarFacts } from './ToolItem.tsx'

// biome-ignore lint/suspicious/noExplicitAny: the form that the compiler asks of a class that is extended here
type Base = (new (...values: any[]) => { props: object }) & { defaultProps: object }

/** An item that differs from its base in name, properties and when it shows, and in nothing else. */
export function defineTool<Tool extends Base>(
  Base: Tool,
  toolName: string,
  props: Partial<InstanceType<Tool>['props']>,
  shouldDisplay?: (facts: BarFacts) => boolean,
): Tool {
  const defaultProps = { ...Base.defaultProps, ...props }
  return Object.assign(class extends Base {}, { toolName, defaultProps }, shouldDisplay && { shouldDisplay })
}
