import { text, type Db } from '../core'
import type { Table } from '../core/table'
import type { Person } from '../world/people'

/** What somebody has told the app's team. */
export interface StatementRow {
  id: number
  userId: number
  pictures: string[]
  /** The phone's own name for it. */
  clientMsgId?: string
}

/** Sent again after a lost answer, a statement is still one, and reads as it was sent last. */
export function fileStatement<Row extends StatementRow>(
  { db, user, body }: { db: Db; user: Person; body: Record<string, unknown> },
  kind: Table<Row>,
  statement: Omit<Row, keyof StatementRow> & Pick<Row, 'pictures'>,
) {
  const clientMsgId = text(body.clientMsgId, { name: '编号', least: 0 })
  const [known] = clientMsgId ? db(kind).filter((row) => row.userId === user.id && row.clientMsgId === clientMsgId) : []
  if (known) Object.assign(known, statement)
  else db(kind).add({ ...statement, userId: user.id, clientMsgId } as unknown as Row)
}
