/** The server wants ids of groups and admins as numbers; one that a number can't hold exactly stays a text. */
export const numericId = (id: string) => (id && Number.isSafeInteger(Number(id)) ? Number(id) : id)
