/*
 * Holds the tools by id and makes the component that a chosen tool puts on a card. The entries of
 * `TOOLBOX_ENTRIES` are registered as this module loads, so `getTools` and `make` can be used
 * right after the import. `make` either leaves the work to the registration's own
 * `createComponent` or builds a tool component from the runtime that its path names.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { TOOL_DEFAULTS, type ToolDefaults } from '../instruments/toolDefaults.ts'
import {
  type MadeComponent,
  RUNTIME_PATH,
  TOOLBOX_ENTRIES,
  type ToolboxEntry,
  type ToolboxRegistration,
} from './toolboxEntries.ts'

/** A registration, or an entry of a menu that carries one. */
type ChosenTool = Partial<ToolboxRegistration> & { config?: ToolboxRegistration }

type Registered = Partial<ToolboxRegistration> | null | undefined

const RUNTIMES = new Map<string | undefined, ToolDefaults>(
  Object.entries(TOOL_DEFAULTS).map(([name, defaults]) => [RUNTIME_PATH + name, defaults]),
)

/** What both toolbox menus list, and what a choice from them puts on a card. */
export class Registry {
  private readonly tools = new Map<string | undefined, ToolboxRegistration>()

  /** An id that is known already keeps its place. */
  register(registrations: Registered | Registered[]): void {
    // One registration or a list will do, and what is empty or has no id is passed over. A known
    // id gets the new registration whole, without merging it into the old one.
    for (const one of [registrations].flat()) if (one?.id) this.tools.set(one.id, { ...one, id: one.id })
  }

  getTools(): (typeof ToolboxEntry)[] {
    return [...this.tools.values()].flatMap(({ Component }) => Component ?? [])
  }

  async make(tool: ChosenTool, card: Card): Promise<MadeComponent> {
    const id = tool.id ?? tool.config?.id
    const registration = this.tools.get(id)
    // Fields of the chosen tool win over the registered ones.
    if (registration?.createComponent) return registration.createComponent({ ...registration, ...tool }, card)
    const runtime = RUNTIMES.get(registration?.path)
    // A registration without a path finds no runtime and is refused like an unknown id. What is
    // thrown is the bare string.
    if (!registration || !runtime) throw `Invalid tool id [${id}]`
    const { toolType, svg, properties } = runtime
    // `properties` is copied for each component, so that editing one tool leaves the shared
    // defaults alone.
    const component = {
      type: COMPONENT_TYPE.TOOL,
      blob: { toolType, ...(svg && { url: svg }), ...(properties && { properties: { ...properties } }) },
      styles: { ...(tool.styles ?? registration.styles) },
    }
    return { component: registration.overrideComponent?.(component, card) ?? component }
  }
}

export const ToolboxRegistry = new Registry()

ToolboxRegistry.register(
  TOOLBOX_ENTRIES.map((Component) => {
    const { config } = Component.defaultProps as ChosenTool
    return { ...config, Component }
  }),
)
