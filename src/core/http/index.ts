export * from './errors'
export * from './path'
export * from './requestKey'
export * from './transport'
