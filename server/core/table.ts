import type { Id } from '../../src/utils/sameId'
import { chanceFrom, type Chance } from './chance'
import type { Clock } from './clock'

interface HasId {
  id: Id
}

type New<Row> = Omit<Row, 'id'> & { id?: Id }

/** What a table's first rows are made from: the same in every run, so that tests and pictures stay comparable. */
export interface Seed extends Chance {
  world: World
  /** When the server started, in milliseconds; write moments as `now - 3 * hour`. Rows of later moments are no samples. */
  now: number
  db: Db
}

/** "town": everybody and all they wrote. "people": the same people on their first day, nothing written yet. */
export type World = 'town' | 'people'

export interface Table<Row extends HasId> {
  name: string
  seed(seed: Seed): New<Row>[]
  /** Tables that every world needs, such as people and regions. */
  always: boolean
  firstId: number
}

/** Declares a table. Its first rows are numbered from `firstId` unless they bring ids. */
export const table = <Row extends HasId>(
  name: string,
  seed: (seed: Seed) => New<Row>[] = () => [],
  { always = false, firstId = 1 } = {},
): Table<Row> => ({ name, seed, always, firstId })

interface Rows<Row extends HasId> {
  all(): Row[]
  /** Ids compare loosely: the text "12" finds row 12. */
  find(id: unknown): Row | undefined
  filter(test: (row: Row) => boolean): Row[]
  add(row: New<Row>): Row
  remove(id: unknown): boolean
}

export interface Db {
  <Row extends HasId>(table: Table<Row>): Rows<Row>
  /** Writes the first rows of a table whose samples tell of so many others that it can't bring them itself. */
  fill: <Row extends HasId>(table: Table<Row>, seed: Table<Row>['seed']) => void
}

/** The rows of one server. Each table is seeded when it is first asked for. */
export function createDb(world: World, clock: Clock): Db {
  const opened = new Map<string, Rows<HasId>>()
  const start = clock.now()
  // Phones outlive the server: a new message must not carry the id of one that they know from its last run. All tables
  // count together, since some calls take the id of either of two records.
  let lastId = start
  const nextId = () => ++lastId

  function open<Row extends HasId>(wanted: Table<Row>): Rows<Row> {
    const known = opened.get(wanted.name)
    if (known) return known as unknown as Rows<Row>
    const rows = createRows<Row>(nextId)
    opened.set(wanted.name, rows as unknown as Rows<HasId>)
    fill(wanted, wanted.seed)
    return rows
  }

  function fill<Row extends HasId>(wanted: Table<Row>, seed: Table<Row>['seed']) {
    if (!wanted.always && world !== 'town') return
    const rows = open(wanted)
    const seeds = seed({ world, now: start, db, ...chanceOf(wanted.name) })
    for (const [place, row] of seeds.entries()) rows.add({ ...row, id: row.id ?? wanted.firstId + place })
  }

  const db = Object.assign(open, { fill })
  return db
}

function createRows<Row extends HasId>(nextId: () => number): Rows<Row> {
  const rows = new Map<string, Row>()
  return {
    all: () => [...rows.values()],
    find: (id) => rows.get(String(id)),
    filter: (test) => [...rows.values()].filter(test),
    add(row) {
      const added = { ...row, id: row.id ?? nextId() } as unknown as Row
      rows.set(String(added.id), added)
      return added
    },
    remove: (id) => rows.delete(String(id)),
  }
}

const chanceOf = (name: string) =>
  chanceFrom([...name].reduce((sum, letter) => Math.imul(sum, 31) + letter.charCodeAt(0), 7))
