/** What can be published, as the chooser hands it to its host. */
export const releaseKinds = [
  { label: '文字', id: 'text', icon: '/static/images/spacing.png', bgColor: '#D9E8FF' },
  { label: '图文', id: 'image', icon: '/static/images/line.png', bgColor: '#FFD9E8' },
] as const

export type ReleaseKind = (typeof releaseKinds)[number]
