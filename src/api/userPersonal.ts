import type { ArticleRow } from './article'
import { post } from './client'

/** `type` and `kind` name the profile's tab. */
export const getUserArticle = (query: object, type: number | string, kind: number | string) =>
  post<ArticleRow[]>('userPersonal/getUserArticle', query, [type, kind])
export const getUserInteractionArticle = (query: object, type: number | string, kind: number | string) =>
  post<ArticleRow[]>('userPersonal/getUserInteractionArticle', query, [type, kind])
/** What somebody else posted, as far as the signed-in user may see it. */
export const getUserArticleByUserId = (query: object, type: number | string, kind: number | string) =>
  post<ArticleRow[]>('userPersonal/getUserArticleByUserId', query, [type, kind])
