import type { HtmlTagDescriptor, Plugin, Rolldown } from 'vite'

/**
 * Names the files of these lazy modules, and all that those import, in index.html: on a slow line the browser then
 * fetches them at once instead of finding them one round trip after the other.
 */
export const preloadFirstPage = (modules: string[]): Plugin => ({
  name: 'preload-first-page',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {} }) {
      const files = new Set<string>()

      /** Styles in the order of imports, the importer's last, as the app itself would add them. */
      function addWithImports(chunk: Rolldown.OutputChunk) {
        if (files.has(chunk.fileName)) return
        files.add(chunk.fileName)
        for (const file of chunk.imports) addWithImports(bundle[file] as Rolldown.OutputChunk)
        for (const style of chunk.viteMetadata?.importedCss ?? []) files.add(style)
      }

      for (const module of modules) {
        const found = Object.values(bundle).find(
          (file): file is Rolldown.OutputChunk =>
            file.type === 'chunk' && Boolean(file.facadeModuleId?.endsWith(module)),
        )
        if (!found) throw new Error(`The first page needs ${module}, which the build does not have.`)
        addWithImports(found)
      }

      return [...files]
        .filter((file) => !html.includes(`/${file}"`))
        .map((file): HtmlTagDescriptor => ({
          tag: 'link',
          attrs: { rel: file.endsWith('.css') ? 'stylesheet' : 'modulepreload', crossorigin: true, href: `/${file}` },
          injectTo: 'head',
        }))
    },
  },
})
