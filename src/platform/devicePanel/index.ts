import { http } from '../http'
import { serverOrigin } from '../serverOrigin'

/** One way that a service of the phone can end: with a value, or with the error it rejects with. */
type Outcome<Value> = { label: string } & ({ value: Value } | { error: unknown })

interface Question<Value> {
  service: string
  /** What the app handed to the service, for whoever answers. */
  detail?: string
  outcomes: readonly Outcome<Value>[]
}

declare global {
  interface Window {
    /** Answers given ahead of time: the label of the outcome, by service. */
    devicePanel?: { answers?: Record<string, string> }
  }
}

/**
 * Stands in, in a browser, for what only a phone can do: names the service and offers each outcome as a button,
 * so that every branch of every screen can be tried by hand. Never part of a phone build.
 */
export async function askDevicePanel<Value>({ service, detail, outcomes }: Question<Value>): Promise<Value> {
  const prepared = window.devicePanel?.answers?.[service]
  const outcome =
    prepared === undefined
      ? outcomes[await openPanel(service, detail, outcomes)]
      : outcomes.find(({ label }) => label === prepared)
  if (!outcome) throw new Error(`"${service}" has no outcome "${prepared}"`)
  if ('error' in outcome) throw outcome.error
  return outcome.value
}

/**
 * What only a provider outside may say, such as that money has arrived: the local backend hears it from here. Any other
 * refuses, often with status 200, or answers with a page.
 */
export async function tellBackend(news: string, record: object) {
  const url = `${serverOrigin}/app/v1/system/dev/${news}`
  const { status, body } = await http({ method: 'POST', url, body: record, timeout: 10_000 })
  const isHeard =
    status === 200 && typeof body === 'object' && body && (body as { success?: boolean }).success !== false
  if (!isHeard) throw new Error(`The backend takes no news of "${news}" from the device panel`)
}

/** Whether the panel may speak for providers outside. Elsewhere it would claim what nobody has paid or checked. */
export const speaksForProviders = () =>
  tellBackend('panel', {}).then(
    () => true,
    () => false,
  )

async function openPanel(service: string, detail: string | undefined, outcomes: readonly { label: string }[]) {
  const [{ createApp }, { default: DevicePanel }] = await Promise.all([import('vue'), import('./DevicePanel.vue')])
  return new Promise<number>((resolve) => {
    const host = document.body.appendChild(document.createElement('div'))
    const panel = createApp(DevicePanel, {
      service,
      detail,
      labels: outcomes.map(({ label }) => label),
      onChoose(index: number) {
        panel.unmount()
        host.remove()
        resolve(index)
      },
    })
    panel.mount(host)
  })
}
