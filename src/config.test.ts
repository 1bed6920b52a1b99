import { expect, it, vi } from 'vitest'

it.each([
  ['https://api.pellu.example/', 'https://map.example/', 'https://map.example'],
  ['https://api.pellu.example', '', 'https://api.pellu.example/map'],
])('takes origins as they are copied from an address bar: %s', async (server, map, mapOrigin) => {
  vi.resetModules()
  vi.stubEnv('VITE_SERVER_ORIGIN', server)
  vi.stubEnv('VITE_MAP_ORIGIN', map)
  vi.stubEnv('VITE_OFFICIAL_WEBSITE', 'pellu.example')
  const { config } = await import('./config')
  expect([config.baseUrl, config.map.origin]).toEqual(['https://api.pellu.example/app', mapOrigin])
  expect(config.appInfo.OfficialWebsite).toBe('https://pellu.example')
  vi.unstubAllEnvs()
})
