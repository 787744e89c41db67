export * from './dates'
export * from './pictures'
export * from './scores'
export * from './texts'
