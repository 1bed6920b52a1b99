/** What every paged list is asked with; pages count from 1. */
export interface PageQuery {
  page: number
  size: number
}
