type Method = (...values: never[]) => Promise<unknown>

/**
 * A service of the phone shell that has no official plugin: our own native half, by its name.
 * Methods go through `call`, because a plugin object itself looks like a promise to whoever awaits it.
 */
export function nativePlugin<Plugin extends { [Name in keyof Plugin]: Method }>(name: string) {
  let plugin: Promise<{ methods: Plugin }> | undefined
  const load = () =>
    (plugin ??= import('@capacitor/core').then(({ registerPlugin }) => ({ methods: registerPlugin<Plugin>(name) })))

  return {
    async call<Name extends keyof Plugin>(
      method: Name,
      ...options: Parameters<Plugin[Name]>
    ): Promise<Awaited<ReturnType<Plugin[Name]>>> {
      const { methods } = await load()
      return (await methods[method](...(options as never[]))) as Awaited<ReturnType<Plugin[Name]>>
    },
  }
}
