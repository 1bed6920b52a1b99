import { post } from './client'

export interface SystemBannerConfig {
  filePath: string
  name: string
  /** 0 a text, 1 a page of the app, 2 a web page made of a text. */
  bannerType: number
  bannerUrl?: string
  bannerWebStr?: string
}

/** 0 the home tab, 1 the stalls, 2 the group-buy tab. */
export type BannerLocation = 0 | 1 | 2

export const getAllBanners = (query: { bannerLocation: BannerLocation; valid: 1 }) =>
  post<SystemBannerConfig[]>('systemBannerConfig/getAllBanners', query)
