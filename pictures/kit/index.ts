export * from './palette'
export * from './recipe'
export * from './shapes'
export * from './styles'
