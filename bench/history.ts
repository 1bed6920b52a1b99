/*
 * Measures how long the app takes to show its feed when the browser's storage already holds many
 * chat records. The records go through a real chat store into a map, and its entries are put into
 * the browser from an address beside the app. Each run then starts the app twice, since the first
 * start on freshly written entries may have work that the next one doesn't. The medians of both
 * are printed for no messages, for private messages and for notices.
 */
import { performance } from 'node:perf_hooks'
import {
  encodeMessageContent,
  privateConversationKey,
  SYSTEM_CHAT_USER_ID,
  systemConversationKey,
  type MessageInput,
} from '@/utils/chatStorge'
import { createChatStore } from '@/utils/chatStorge/store'
import { besideTheApp, fetchSession, putEntries } from '../tests/support/browser'
import { openSlowPhone, print } from './phone'

const phone = '13800138000'
const { server, page, close } = await openSlowPhone(phone)
const { userInfo } = await fetchSession(server.url, phone)
console.log('\nStarts after years of use on a processor slowed down four times, until the feed shows')

const runs = 5
const peers = 200

const messageAt = (at: number): MessageInput => ({
  messageId: at,
  clientMsgId: `p-${at}`,
  fromUserId: 1000 + (at % peers),
  toUserId: userInfo.id,
  fromUserName: '青柠汽水',
  fromUserProfilePictureUrl: 'https://pictures.example/avatar-02.webp?width=200',
  content: encodeMessageContent('text', '九点就去排队，帮你带一份！南门见，记得带充电宝和水'),
  timestamp: 1.7e12 + at * 1000,
  isRead: true,
})
const noticeAt = (at: number): MessageInput => ({
  messageId: at,
  fromUserId: SYSTEM_CHAT_USER_ID,
  toUserId: userInfo.id,
  content: encodeMessageContent('system', '【拼团】 您的拼团有新的已支付订单'),
  timestamp: 1.7e12 + at * 1000,
  isRead: true,
  title: 'A2',
  extraData: { id: at },
})

/** What the phone's disk holds after so many of them. */
function fillDisk(count: number, recordAt: (at: number) => MessageInput) {
  const disk = new Map<string, unknown>()
  const store = createChatStore({
    // The values stay as the store hands them over, without being turned into text, because they
    // are passed to the browser as entries later.
    has: (key) => disk.has(key),
    get: <T>(key: string) => disk.get(key) as T,
    set: (key, value) => void disk.set(key, value),
  })
  store.batchChatStoreWrites(() => {
    for (let at = 1; at <= count; at++) {
      const record = recordAt(at)
      const isNotice = record.fromUserId === SYSTEM_CHAT_USER_ID
      // Notices all share one conversation, while messages spread over the peers: 60,000 of them
      // make 300 in each of 200 conversations.
      const key = isNotice ? systemConversationKey(userInfo.id) : privateConversationKey(userInfo.id, record.fromUserId)
      store.appendChatMessage(key, record)
    }
  })
  return [...disk]
}

async function start() {
  // Leaves the app first. From the home page itself, going to the same address with its hash would
  // not load the document again.
  await page.goto(besideTheApp(server.url))
  const begun = performance.now()
  await page.goto(`${server.url}/#/pages/home/index`)
  await page.getByTestId('feed-card').first().waitFor()
  const took = performance.now() - begun
  // What it missed is caught up with.
  await page.waitForTimeout(5000)
  return took
}

/**
 * Sorts the given array in place; five runs give index 2.
 */
const median = (times: number[]) => `${Math.round(times.sort((a, b) => a - b)[times.length >> 1]!)} ms`

async function measureStarts(name: string, disk: [string, unknown][]) {
  const [first, next]: number[][] = [[], []]
  // Writes the entries again for each run, so that "first" starts from them and not from what the
  // last start stored.
  for (let run = 0; run < runs; run++) {
    await page.goto(besideTheApp(server.url))
    // Hands over 40 entries at a time, which keeps each call to the browser small. An empty disk
    // skips the loop.
    for (let at = 0; at < disk.length; at += 40) {
      await page.evaluate(putEntries, Object.fromEntries(disk.slice(at, at + 40)))
    }
    first!.push(await start())
    next!.push(await start())
  }
  print(name, median(first!))
  print('the start after it', median(next!))
}

// Its time is dropped, so that the cold start of the server and browser doesn't count for the
// first row.
await start()
await measureStarts('no messages', [])
await measureStarts('60,000 messages', fillDisk(60_000, messageAt))
await measureStarts('200,000 notices', fillDisk(200_000, noticeAt))
await close()
