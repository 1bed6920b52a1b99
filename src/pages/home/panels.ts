/** The panels of the home tab: their keys and what the header calls them. */
export const panelLabels = { 关注: '关注', 发现: '动态', 同城: '发现' } as const

export type PanelKey = keyof typeof panelLabels
