/*
 * Times the operations of the chat store on disks held in memory, and prints a row for each
 * operation with a column for each number of messages. For one size, a first store fills a map of
 * texts in a batch, and other stores are then opened on that same map and timed. The steps build
 * on each other: unread messages arrive before they are counted and marked as read, and messages
 * are sent before they are acknowledged.
 */
import { performance } from 'node:perf_hooks'
import { encodeMessageContent, privateConversationKey } from '@/utils/chatStorge'
import { createChatStore } from '@/utils/chatStorge/store'

const myId = 1
const peers = 200
const largeChat = privateConversationKey(myId, 'large')

/** A disk that turns each written value into text at once, as the phone does at the end of a turn. */
function createDisk(texts = new Map<string, string>()) {
  return {
    texts,
    has: (key: string) => texts.has(key),
    get: <T>(key: string) => (texts.has(key) ? (JSON.parse(texts.get(key)!) as T) : undefined),
    set: (key: string, value: unknown) => void texts.set(key, JSON.stringify(value)),
  }
}

const keyOf = (index: number) => privateConversationKey(myId, 1000 + (index % peers))

const messageAt = (index: number) => ({
  messageId: index,
  fromUserId: 1000 + (index % peers),
  toUserId: myId,
  fromUserName: '青柠汽水',
  fromUserProfilePictureUrl: 'https://pictures.example/avatar-02.webp?width=200',
  content: encodeMessageContent('text', '九点就去排队，帮你带一份！南门见，记得带充电宝和水'),
  timestamp: 1.7e12 + index * 1000,
  isRead: true,
})

/** Median milliseconds of one run, so that a pause of the machine doesn't show. */
function measure(runs: number, work: (run: number) => void) {
  const times = Array.from({ length: runs }, (_, run) => {
    const start = performance.now()
    work(run)
    return performance.now() - start
  })
  // The upper middle when the number of runs is even: 300 runs give index 150, 3 runs give index
  // 1.
  return times.sort((a, b) => a - b)[runs >> 1]!
}

function measureStore(size: number) {
  const filled = createDisk()
  const store = createChatStore(filled)
  store.batchChatStoreWrites(() => {
    for (let index = 0; index < size; index++) store.appendChatMessage(keyOf(index), messageAt(index))
  })
  // Shares the map with the first disk instead of copying it, so the timed stores start from
  // values that have been through JSON.
  const disk = createDisk(filled.texts)
  const start = measure(3, () => createChatStore(disk).readChatStore())
  const opened = createChatStore(disk)
  opened.readChatStore()

  // The properties are evaluated from top to bottom, and this is also the order of the printed
  // rows; the zeros hold places for what is measured below. Each size has to be a multiple of 200,
  // or the sender in messageAt(size + run) would no longer match the conversation of keyOf(run).
  const result = {
    start,
    receive: measure(300, (run) => opened.appendChatMessage(keyOf(run), { ...messageAt(size + run), isRead: false })),
    badge: measure(300, () => opened.countAllUnread(myId)),
    'all previews': measure(50, () => {
      for (let peer = 0; peer < peers; peer++) opened.summarizeConversation(keyOf(peer), myId)
    }),
    read: measure(100, (run) => opened.markConversationRead(keyOf(run), myId)),
    send: 0,
    acknowledge: 0,
    'open a chat': 0,
  }
  const sent = { fromUserId: myId, toUserId: 1000, sendStatus: 'sending', timestamp: 1.8e12 }
  result.send = measure(300, (run) => opened.appendChatMessage(keyOf(0), { ...sent, clientMsgId: `p-${run}` }))
  // Run n looks for the id p-n which run n of the sending left in the same conversation, so both
  // need the same number of runs.
  result.acknowledge = measure(300, (run) =>
    opened.updateMessageByClientMsgId(keyOf(0), `p-${run}`, { messageId: `a${run}`, sendStatus: 'success' }),
  )
  opened.batchChatStoreWrites(() => {
    for (let index = 0; index < 5000; index++)
      opened.appendChatMessage(largeChat, { ...messageAt(index), messageId: `l${index}` })
  })
  result['open a chat'] = measure(300, () => opened.readConversationWindow(largeChat, 20))
  return result
}

console.log('Chat store: milliseconds for one operation, writing included, by messages on the phone')
// Its result is dropped: it runs the code once, so that the first column isn't measured cold.
measureStore(2000)
const sizes = [1000, 10_000, 100_000]
const results = sizes.map(measureStore)
const printRow = (name: string, cells: string[]) =>
  console.log(name.padEnd(14) + cells.map((cell) => cell.padStart(10)).join(''))
printRow(
  '',
  sizes.map((size) => size.toLocaleString('en')),
)
for (const name of Object.keys(results[0]!) as (keyof (typeof results)[0])[]) {
  printRow(
    name,
    results.map((result) => result[name].toFixed(3)),
  )
}
