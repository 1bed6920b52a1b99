/** A picture that the network lost leaves its place empty, where the browser would draw a torn page. */
export function hideBrokenPictures() {
  const mark = ({ type, target }: Event) => {
    if (target instanceof HTMLImageElement) target.toggleAttribute('data-broken', type === 'error')
  }
  addEventListener('error', mark, true)
  addEventListener('load', mark, true)
}
