/** A copy to compare with later. */
export const copyOf = <Form>(form: Form) => JSON.parse(JSON.stringify(form)) as Form

/**
 * What has been changed in a form. Only this is laid over the server's record: the rest may have been changed on
 * another phone meanwhile. Null and missing are the same.
 */
export function changedFields<Form extends object>(form: Form, before: Form) {
  const text = (value: unknown) => JSON.stringify(value ?? null)
  const changed = Object.entries(form).filter(([field, value]) => text(value) !== text(before[field as keyof Form]))
  return Object.fromEntries(changed) as Partial<Form>
}
