import { post } from './client'

export interface SystemBannerConfig {
  filePath: string
  name: string
  /** 0 a text, 1 a page of the app, 2 a web page made of a text. */
  bannerType: number
  bannerUrl?: string
  bannerWebStr?: string
}

export const getAllBanners = (query: { bannerLocation: 0 | 1 | 2; valid: 1 }) =>
  post<SystemBannerConfig[]>('systemBannerConfig/getAllBanners', query)
