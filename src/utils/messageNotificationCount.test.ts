import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { onAppEvent } from '@/platform/events'
import { storage } from '@/platform/storage'
import { useUserStore } from '@/stores/user'
import {
  clearNotificationCount,
  getNotificationCounts,
  increaseNotificationCount,
  onNotificationCountChange,
  type NotificationKind,
} from './messageNotificationCount'

beforeEach(() => {
  setActivePinia(createPinia())
  useUserStore().setUserInfo({ id: 1 })
})

test('stored nonsense counts as nothing', () => {
  storage.set('QVN_message_notification_counts_1', { likeCollect: -3, follow: '2', commentAt: 'x', other: 5 })
  expect(getNotificationCounts()).toEqual({ likeCollect: 0, follow: 2, commentAt: 0 })
})

test('each user of the phone has counters of their own, and a change is told before the badge counts again', () => {
  const heard: unknown[] = []
  const off = onNotificationCountChange((counts) => heard.push(counts.commentAt))
  const offBadge = onAppEvent('tab-bar-unread-refresh', () => heard.push('badge'))
  clearNotificationCount('follow')
  increaseNotificationCount('commentAt', 0)
  increaseNotificationCount('shares' as NotificationKind)
  useUserStore().setUserInfo({ id: 2 })
  expect(getNotificationCounts().commentAt).toBe(0)
  expect(heard).toEqual([0, 'badge', 1, 'badge'])
  off()
  offBadge()
})
