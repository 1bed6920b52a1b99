import type { DOMPurify } from 'dompurify'
import { shallowRef } from 'vue'

/** What a text from outside may hold. Anything else is dropped; the words inside a dropped element stay. */
const rules = {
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

const harmlessStyles =
  /^(background-(color|image|position.*|repeat.*|size)|border(?!-image).*|clear|color|display|float|font.*|(max-|min-)?(height|width)|letter-spacing|line-height|list-style-(position|type)|margin.*|opacity|overflow-wrap|padding.*|text-.*|vertical-align|white-space|word-.*)$/
const harmlessFunctions = /^(rgba?|hsla?|calc|linear-gradient|radial-gradient)$/

/** Colours and sizes, but nothing that loads from elsewhere, leaves its place or covers the app. */
function keepHarmlessStyles({ style }: HTMLElement) {
  for (const name of Array.from(style)) {
    const calls = style.getPropertyValue(name).match(/[\w-]+(?=\()/g) ?? []
    if (!harmlessStyles.test(name) || !calls.every((call) => harmlessFunctions.test(call))) style.removeProperty(name)
  }
}

function isHarmlessAddress(address: string) {
  try {
    const { protocol } = new URL(address, location.href)
    return ['http:', 'https:', 'mention:', location.protocol].includes(protocol)
  } catch {
    return false
  }
}

const purifier = shallowRef<DOMPurify>()
let loading = false

async function loadPurifier() {
  if (loading) return
  loading = true
  try {
    const { default: purify } = await import('dompurify')
    purify.addHook('afterSanitizeAttributes', (element) => {
      for (const name of ['href', 'src']) {
        if (!isHarmlessAddress(element.getAttribute(name) ?? '')) element.removeAttribute(name)
      }
      if (element.hasAttribute('style')) keepHarmlessStyles(element as HTMLElement)
    })
    purifier.value = purify
  } catch (error) {
    console.warn('The cleaner of rich texts could not be loaded; trying again', error)
    setTimeout(loadPurifier, 3000)
  } finally {
    loading = false
  }
}

/**
 * The text without anything that could run, navigate or cover the app. A text without markup needs no cleaner;
 * for others the answer is undefined until the cleaner has arrived, and changes by itself then.
 */
export function sanitizeHtml(html: string) {
  if (!/[<&]/.test(html)) return html
  if (!purifier.value) void loadPurifier()
  return purifier.value?.sanitize(html, rules)
}
