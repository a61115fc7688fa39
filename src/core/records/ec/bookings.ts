import type { Id } from '../common'

/** What visitors review, and what an id of it stands for: a product, a show's session, a transit line. */
export type CommentedKind = 'PRODUCT' | 'SHOW' | 'TRANSIT'

export interface Comment {
  commentId: Id
  userName: string
  /** Up to five stars. */
  score?: number
  content: string
}

export interface CommentWrite extends Pick<Comment, 'userName' | 'score' | 'content'> {
  bizType: CommentedKind
  bizId: string
}
