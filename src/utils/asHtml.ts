/** What people have written as plain text, for a place that takes HTML. */
export const asHtml = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;')
