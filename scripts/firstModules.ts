import type { Rolldown } from 'vite'

type Graph = Parameters<Rolldown.CodeSplittingNameFunction>[1]

/** Tells whether the app loads a module before its first page shows: what only later pages need must not delay it. */
export function firstModules(starts: string[]) {
  let reached: Set<string> | undefined

  function reach(ids: readonly string[], graph: Graph, seen = new Set<string>()) {
    for (const id of ids) {
      if (seen.has(id)) continue
      seen.add(id)
      reach(graph.getModuleInfo(id)?.importedIds ?? [], graph, seen)
    }
    return seen
  }

  return (id: string, graph: Graph) => (reached ??= reach(starts, graph)).has(id)
}
