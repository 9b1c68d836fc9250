export { ToolbarView as BuilderToolbarBase } from '#ui-kit/legacy/menus/ToolbarView.ts'
