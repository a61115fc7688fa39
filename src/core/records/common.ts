/** Numbers and codes of records travel as either. */
export type Id = string | number

/** How the main services page. */
export interface PageQuery {
  pageNo: number
  pageSize: number
}

export interface Page<T> {
  rows: T[]
  total: number
}

/** How the commerce services page. */
export interface EcPageQuery {
  page: number
  size: number
}

export interface EcPage<T> {
  list: T[]
  total: number
}
