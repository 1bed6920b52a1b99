/** What runs once the first page is on its way. */
export function launch() {}
