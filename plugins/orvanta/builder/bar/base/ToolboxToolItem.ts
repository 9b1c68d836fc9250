import { ToolItem } from './ToolItem.tsx'

/** An entry of the toolbox menu: its default properties carry its registration as `config`. */
export class ToolboxToolItem<Config extends { id: string } = { id: string }> extends ToolItem<{ config?: Config }> {}
