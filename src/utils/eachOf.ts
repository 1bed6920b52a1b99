/** Works through a list, at most `atOnce` at the same time. After a failure nothing more is begun. */
export async function eachOf<Item>(items: Item[], atOnce: number, work: (item: Item) => Promise<void>) {
  // A loop that fails ends a generator for the others, too; not so a list's own iterator.
  const rest = (function* () {
    yield* items
  })()
  const worker = async () => {
    for (const item of rest) await work(item)
  }
  await Promise.all(Array.from({ length: atOnce }, worker))
}
