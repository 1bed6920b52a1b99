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
}

/** Declares a table. Its first rows are numbered from 1 unless they bring ids. */
export const table = <Row extends HasId>(
  name: string,
  seed: (seed: Seed) => New<Row>[] = () => [],
  { always = false } = {},
): Table<Row> => ({ name, seed, always })

export interface Rows<Row extends HasId> {
  all(): Row[]
  /** Ids compare loosely: the text "12" finds row 12. */
  find(id: unknown): Row | undefined
  filter(test: (row: Row) => boolean): Row[]
  add(row: New<Row>): Row
  remove(id: unknown): boolean
}

export type Db = <Row extends HasId>(table: Table<Row>) => Rows<Row>

/** The rows of one server. Each table is seeded when it is first asked for. */
export function createDb(world: World, clock: Clock): Db {
  const opened = new Map<string, Rows<HasId>>()
  const start = clock.now()

  function open<Row extends HasId>(wanted: Table<Row>): Rows<Row> {
    const known = opened.get(wanted.name)
    if (known) return known as unknown as Rows<Row>
    const rows = createRows<Row>(start)
    opened.set(wanted.name, rows as unknown as Rows<HasId>)
    if (wanted.always || world === 'town') {
      const seeds = wanted.seed({ world, now: start, db: open, ...chanceOf(wanted.name) })
      for (const [place, row] of seeds.entries()) rows.add({ ...row, id: row.id ?? place + 1 })
    }
    return rows
  }
  return open
}

/**
 * New rows are numbered from the server's start time: phones outlive the server, and a new message must not carry the id
 * of one that they know from its last run.
 */
function createRows<Row extends HasId>(nextId: number): Rows<Row> {
  const rows = new Map<string, Row>()
  return {
    all: () => [...rows.values()],
    find: (id) => rows.get(String(id)),
    filter: (test) => [...rows.values()].filter(test),
    add(row) {
      const added = { ...row, id: row.id ?? nextId++ } as unknown as Row
      rows.set(String(added.id), added)
      return added
    },
    remove: (id) => rows.delete(String(id)),
  }
}

const chanceOf = (name: string) =>
  chanceFrom([...name].reduce((sum, letter) => Math.imul(sum, 31) + letter.charCodeAt(0), 7))
