/** Works through a list, at most `atOnce` at the same time. */
export async function eachOf<Item>(items: Item[], atOnce: number, work: (item: Item) => Promise<void>) {
  const rest = items[Symbol.iterator]()
  const worker = async () => {
    for (const item of rest) await work(item)
  }
  await Promise.all(Array.from({ length: atOnce }, worker))
}
