import type { Config, DOMPurify } from 'dompurify'
import { shallowRef } from 'vue'

/** Who wrote a text. The app's own lay themselves out; a user's take no more room than their words. */
export type Writer = 'app' | 'user'

/** What a text from outside may hold. Anything else is dropped; the words inside a dropped element stay. */
const rules: Config = {
  ALLOWED_TAGS: (
    'a abbr b big blockquote br caption center code col colgroup dd del div dl dt em figcaption figure font footer ' +
    'h1 h2 h3 h4 h5 h6 header hr i img ins li mark ol p pre q s section small span strike strong sub sup ' +
    'table tbody td tfoot th thead tr u ul'
  ).split(' '),
  ALLOWED_ATTR: (
    'align alt bgcolor border cellpadding cellspacing color colspan face height href rowspan size src start style ' +
    'title valign width data-address data-params data-type data-user-id'
  ).split(' '),
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
  // Addresses are judged below, once the browser has read them.
  ALLOWED_URI_REGEXP: /^(?!\s*(?:javascript|data|vbscript):)/i,
}

const rulesFor: Record<Writer, Config> = {
  app: rules,
  user: {
    ...rules,
    FORBID_ATTR: ['border', 'cellpadding', 'cellspacing', 'height', 'size', 'width'],
    // The server that keeps a picture learns who looks at it, when and from where.
    FORBID_TAGS: ['img'],
  },
}

/** Nothing that leaves its place or covers the app. */
const harmlessStyles: Record<Writer, RegExp> = {
  app: /^(align-.*|background-(color|image|position.*|repeat.*|size)|border(?!-image).*|box-(shadow|sizing)|clear|color|(column|row)-gap|display|flex.*|float|font.*|justify-.*|(max-|min-)?(height|width)|letter-spacing|line-height|list-style-(position|type)|margin.*|object-fit|opacity|overflow.*|padding.*|text-.*|vertical-align|white-space.*|word-.*)$/,
  user: /^(background-color|color|font-(style|weight)|text-decoration-(color|line|style))$/,
}
const harmlessFunctions = /^(rgba?|hsla?|calc|linear-gradient|radial-gradient)$/

function keepHarmlessStyles({ style }: HTMLElement, writer: Writer) {
  for (const name of Array.from(style)) {
    const value = style.getPropertyValue(name)
    const rest = name === 'background-image' ? withoutPictures(value) : value
    const calls = rest.match(/[\w-]+(?=\()/g) ?? []
    if (!harmlessStyles[writer].test(name) || !calls.every((call) => harmlessFunctions.test(call)))
      style.removeProperty(name)
  }
}

/** The browser writes every address in quotes, whatever the text did. */
const withoutPictures = (backgrounds: string) =>
  backgrounds.replace(/url\("([^"\\]*)"\)/g, (call, address: string) => (isHarmlessAddress(address) ? '' : call))

function isHarmlessAddress(address: string) {
  try {
    const { protocol } = new URL(address, location.href)
    return ['http:', 'https:', 'mention:', location.protocol].includes(protocol)
  } catch {
    return false
  }
}

const isEmbeddedPicture = (address: string) => /^data:image\//i.test(address)

/** One cleaner a writer: the hooks of a cleaner don't learn whose text they clean. */
const cleaners = shallowRef<Record<Writer, DOMPurify>>()
let loading = false

async function loadCleaners() {
  if (loading) return
  loading = true
  try {
    const { default: createPurify } = await import('dompurify')
    const cleanerFor = (writer: Writer) => {
      const purify = createPurify(window)
      purify.addHook('afterSanitizeAttributes', (element) => {
        for (const name of ['href', 'src']) {
          const address = element.getAttribute(name) ?? ''
          const isPicture = name === 'src' && isEmbeddedPicture(address)
          if (!isPicture && !isHarmlessAddress(address)) element.removeAttribute(name)
        }
        if (element.hasAttribute('style')) keepHarmlessStyles(element as HTMLElement, writer)
      })
      return purify
    }
    cleaners.value = { app: cleanerFor('app'), user: cleanerFor('user') }
  } catch (error) {
    console.warn('The cleaner of rich texts could not be loaded; trying again', error)
    setTimeout(loadCleaners, 3000)
  } finally {
    loading = false
  }
}

/**
 * The text without anything that could run, navigate or cover the app. A text without markup needs no cleaner;
 * for others the answer is undefined until the cleaners have arrived, and changes by itself then.
 */
export function sanitizeHtml(html: string, writer: Writer) {
  if (!/[<&]/.test(html)) return html
  if (!cleaners.value) void loadCleaners()
  return cleaners.value?.[writer].sanitize(html, rulesFor[writer]) as string | undefined
}
