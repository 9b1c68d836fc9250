export * from './elements/buttons/index.ts'
export * from './modals/index.ts'
