import type { Db, Table } from '../core/table'

/** The rows of the town call each other by name, and tests call them so too; a misspelt name fails at once. */
export const named =
  <Row extends { id: number }>(table: Table<Row>, nameOf: (row: Row) => string) =>
  (db: Db, name: string): Row => {
    const row = db(table)
      .all()
      .find((one) => nameOf(one) === name)
    if (!row) throw new Error(`Nothing in "${table.name}" is called "${name}"`)
    return row
  }
