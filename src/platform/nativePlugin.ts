type Method = (...values: never[]) => Promise<unknown>

/** What the shell says of a plugin that this build lacks is for its developer. */
function explain(error: { code?: string }): never {
  throw error.code === 'UNIMPLEMENTED' ? new Error('此版本暂不支持该功能') : error
}

/**
 * A service of the phone shell that has no official plugin: our own native half, by its name.
 * Methods go through `call`, because a plugin object itself looks like a promise to whoever awaits it.
 */
export function nativePlugin<Plugin extends { [Name in keyof Plugin]: Method }>(name: string) {
  let plugin: Promise<{ methods: Plugin }> | undefined
  const load = () =>
    (plugin ??= import('@capacitor/core').then(({ registerPlugin }) => ({ methods: registerPlugin<Plugin>(name) })))

  return {
    /** Whether this build carries it: what needs a kit of its maker's may be missing. */
    isBuiltIn: () => Capacitor.isPluginAvailable(name),

    async call<Name extends keyof Plugin>(
      method: Name,
      ...options: Parameters<Plugin[Name]>
    ): Promise<Awaited<ReturnType<Plugin[Name]>>> {
      const { methods } = await load()
      return (await methods[method](...(options as never[])).catch(explain)) as Awaited<ReturnType<Plugin[Name]>>
    },
  }
}
