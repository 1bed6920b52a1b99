import type { icons } from '@/components/AppIcon/icons'

export interface ShareItem {
  key: string
  label: string
  /** A picture's address; otherwise an icon. */
  image?: string
  icon?: keyof typeof icons
  iconSize?: string
  iconColor?: string
  disabled?: boolean
}

export const shareTargets: ShareItem[] = [
  { key: 'wechat', label: '微信', image: '/static/images/share/wechat.png' },
  { key: 'moments', label: '朋友圈', image: '/static/images/share/moments.png' },
  { key: 'qq', label: 'QQ', image: '/static/images/share/qq.png' },
  { key: 'copy', label: '复制链接', icon: 'link' },
]

export const ownerActions: ShareItem[] = [
  { key: 'edit', label: '编辑', icon: 'edit-outline' },
  { key: 'delete', label: '删除', icon: 'delete' },
]
