import { statSync } from 'node:fs'
import { DatabaseSync, type SQLInputValue, type SQLOutputValue, type StatementSync } from 'node:sqlite'
import { isOneOf } from '@vellora/records/core/parsed.ts'

/** Column kinds that SQLite stores as they are, or as a number or a text for them. */
type PlainValues = {
  text: string
  'text?': string | null
  number: number
  'number?': number | null
  yes: boolean
  bytes: Uint8Array
}
type Guard<Value> = (value: unknown) => value is Value
type Json<Value> = { readonly json: true; readonly valueType?: Value }
type Kind = keyof PlainValues | Guard<unknown> | Json<unknown>
type ValueOf<K> = K extends keyof PlainValues
  ? PlainValues[K]
  : K extends Guard<infer Value>
    ? Value
    : K extends Json<infer Value>
      ? Value
      : never

type Columns = Readonly<Record<string, Kind>>
type Row<C extends Columns> = { readonly [Name in keyof C]: ValueOf<C[Name]> }

export type Table<C extends Columns = Columns> = { readonly name: string; readonly columns: C }
export type RowOf<T> = T extends Table<infer C> ? Row<C> : never

/** One area's SQL scripts; each runs once, in order. One that has gone out is never changed, only followed. */
export type Migrations = {
  readonly area: string
  readonly scripts: readonly string[]
  /** SQL that runs at every start, for what is forgotten at the end. */
  readonly atStart?: string
}

export type Store = {
  insert<C extends Columns>(table: Table<C>, row: Row<C>): void
  find<C extends Columns>(table: Table<C>, where: Partial<Row<C>>): Row<C> | undefined
  /** `order` is SQL of our own, such as "sentAt DESC, id". */
  list<C extends Columns>(table: Table<C>, where: Partial<Row<C>>, order?: string): readonly Row<C>[]
  count<C extends Columns>(table: Table<C>, where: Partial<Row<C>>): number
  /** Both return how many rows they touched. */
  change<C extends Columns>(table: Table<C>, where: Partial<Row<C>>, values: Partial<Row<C>>): number
  remove<C extends Columns>(table: Table<C>, where: Partial<Row<C>>): number
  /** For what the operations above cannot say: a query that gives rows of a table's columns. */
  select<C extends Columns>(table: Table<C>, sql: string, ...values: SQLInputValue[]): readonly Row<C>[]
  run(sql: string, ...values: SQLInputValue[]): number
  /** All writes of a piece of work, which awaits nothing, or none when it throws. It may stand inside another one. */
  transaction<Result>(work: () => Result): Result
  /** For what cannot be taken back, such as removing a file: runs once the writes under way are kept. */
  afterCommit(work: () => void): void
  /** For what is written beside the database, such as a file: takes it back when the writes under way are not kept. */
  onRollback(undo: () => void): void
  close(): void
}

/** A table as the code reads and writes it; its migrations make it. */
export function table<const C extends Columns>(name: string, columns: C): Table<C> {
  return { name, columns }
}

/** The same table with few of its columns, for many rows of which the others are long. */
export function narrowed<C extends Columns, Name extends keyof C & string>(
  { name, columns }: Table<C>,
  ...names: readonly Name[]
): Table<Pick<C, Name>> {
  const few: Partial<C> = {}
  for (const each of names) few[each] = columns[each]
  return { name, columns: few as Pick<C, Name> }
}

/** A column of JSON text. Only typed values are written into it, so they are trusted when read. */
export function json<Value>(): Json<Value> {
  return { json: true }
}

/** A column that holds one of these texts. */
export function oneOf<Value extends string>(values: readonly Value[]): Guard<Value> {
  return (value): value is Value => isOneOf(values, value)
}

/** SQLite's code for a database of which a part is damaged. */
export const SQLITE_CORRUPT = 11

/**
 * Opens the one database of a data folder. A second service is kept out, and so is one that is older than the data.
 * `beforeNew` is called before a new database is made, and may throw.
 */
export function openStore(
  path: string,
  migrations: readonly Migrations[],
  beforeNew: () => void = () => {},
): Store {
  // SQLite would delete the log beside a file that is missing or empty.
  if (!statSync(path, { throwIfNoEntry: false })?.size) beforeNew()
  const database = new DatabaseSync(path, { timeout: 1000 })
  try {
    database.exec('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL;')
    const { quick_check: found } = database.prepare('PRAGMA quick_check(1)').get() ?? {}
    if (found !== 'ok') throw Object.assign(new Error(String(found)), { errcode: SQLITE_CORRUPT })
    if (!database.prepare('SELECT 1 FROM sqlite_schema').get()) beforeNew()
    migrate(database, migrations)
  } catch (error) {
    database.close()
    throw error
  }
  const statements = new Map<string, StatementSync>()
  let depth = 0
  let commitHooks: readonly (() => void)[] = []
  let rollbackHooks: readonly (() => void)[] = []

  /** Compiling a query takes longer than running it. The texts are all our own, so there are only so many. */
  function prepared(sql: string): StatementSync {
    const statement = statements.get(sql) ?? database.prepare(sql)
    statements.set(sql, statement)
    return statement
  }

  function select<C extends Columns>(from: Table<C>, sql: string, ...values: SQLInputValue[]) {
    return prepared(sql)
      .all(...values)
      .map(row => readRow(from, row))
  }

  function list<C extends Columns>(from: Table<C>, where: Partial<Row<C>>, order?: string) {
    const { sql, values } = conditions(from, where)
    const ordered = order ? ` ORDER BY ${order}` : ''
    const names = Object.keys(from.columns).join(', ')
    return select(from, `SELECT ${names} FROM ${from.name} WHERE ${sql}${ordered}`, ...values)
  }

  function run(sql: string, ...values: SQLInputValue[]) {
    return Number(prepared(sql).run(...values).changes)
  }

  function transaction<Result>(work: () => Result): Result {
    const [commitHooksBefore, rollbackHooksBefore] = [commitHooks, rollbackHooks]
    depth += 1
    try {
      return allOrNothing(database, depth === 1 ? OUTERMOST : NESTED, work)
    } catch (error) {
      const undone = rollbackHooks.slice(rollbackHooksBefore.length).toReversed()
      commitHooks = commitHooksBefore
      rollbackHooks = rollbackHooksBefore
      for (const undo of undone) undo()
      throw error
    } finally {
      depth -= 1
      if (depth === 0) runCommitHooks()
    }
  }

  function runCommitHooks() {
    const works = commitHooks
    commitHooks = []
    rollbackHooks = []
    for (const work of works) work()
  }

  return {
    select,
    list,
    run,
    transaction,
    afterCommit(work) {
      commitHooks = [...commitHooks, work]
      if (depth === 0) runCommitHooks()
    },
    onRollback(undo) {
      if (depth > 0) rollbackHooks = [...rollbackHooks, undo]
    },
    find: (from, where) => list(from, where)[0],
    insert(into, row) {
      const { names, values } = stored(into, row)
      const places = names.map(() => '?').join(', ')
      run(`INSERT INTO ${into.name} (${names.join(', ')}) VALUES (${places})`, ...values)
    },
    count(from, where) {
      const { sql, values } = conditions(from, where)
      const found = prepared(`SELECT count(*) AS rows FROM ${from.name} WHERE ${sql}`).get(...values)
      return Number(found?.rows)
    },
    change(of, where, to) {
      const chosen = conditions(of, where)
      const { names, values } = stored(of, to)
      const changes = names.map(name => `${name} = ?`).join(', ')
      return run(`UPDATE ${of.name} SET ${changes} WHERE ${chosen.sql}`, ...values, ...chosen.values)
    },
    remove(from, where) {
      const { sql, values } = conditions(from, where)
      return run(`DELETE FROM ${from.name} WHERE ${sql}`, ...values)
    },
    close: () => database.close(),
  }
}

/** The SQL that begins, commits and rolls back a transaction. */
type Bounds = { readonly begin: string; readonly commit: string; readonly rollback: string }

/** Not a savepoint: one that can't be kept because the disk is full leaves a transaction open that nothing ends. */
const OUTERMOST: Bounds = { begin: 'BEGIN', commit: 'COMMIT', rollback: 'ROLLBACK' }
const NESTED: Bounds = {
  begin: 'SAVEPOINT nested',
  commit: 'RELEASE nested',
  rollback: 'ROLLBACK TO nested; RELEASE nested',
}

function allOrNothing<Result>(
  database: DatabaseSync,
  { begin, commit, rollback }: Bounds,
  work: () => Result,
): Result {
  database.exec(begin)
  try {
    const result = work()
    database.exec(commit)
    return result
  } catch (error) {
    // When the disk is full, SQLite may have undone all of it already.
    if (database.isTransaction) database.exec(rollback)
    throw error
  }
}

function migrate(database: DatabaseSync, migrations: readonly Migrations[]): void {
  database.exec('CREATE TABLE IF NOT EXISTS migrations (area TEXT PRIMARY KEY, done INTEGER NOT NULL) STRICT')
  const rows = database.prepare('SELECT area, done FROM migrations').all()
  const done = new Map(rows.map(row => [String(row.area), Number(row.done)]))
  const known = new Map(migrations.map(({ area, scripts }) => [area, scripts.length]))
  if ([...done].some(([area, count]) => count > (known.get(area) ?? 0))) throw new Error(NEWER_DATA)
  // In one transaction: each waits for the disk, and a new database takes dozens of scripts.
  allOrNothing(database, OUTERMOST, () => {
    for (const { area, scripts } of migrations) {
      const missing = scripts.slice(done.get(area))
      for (const script of missing) database.exec(script)
      if (missing.length === 0) continue
      database.prepare('REPLACE INTO migrations (area, done) VALUES (?, ?)').run(area, scripts.length)
    }
  })
  for (const { atStart = '' } of migrations) database.exec(atStart)
}

const NEWER_DATA = 'This data was used by a newer Vellora. Update first.'

/** Names come from the table, never from the row, so that no outside key can reach the SQL. */
function stored<C extends Columns>(of: Table<C>, row: Partial<Row<C>>) {
  const names = Object.keys(of.columns).filter(name => row[name] !== undefined)
  return { names, values: names.map(name => toSql(of.columns[name], row[name])) }
}

function conditions<C extends Columns>(of: Table<C>, where: Partial<Row<C>>) {
  const unknown = Object.keys(where).find(
    name => !Object.hasOwn(of.columns, name) || where[name] === undefined,
  )
  if (unknown !== undefined) throw new Error(`${of.name} cannot be asked by "${unknown}".`)
  const { names, values } = stored(of, where)
  return { sql: names.map(name => `${name} IS ?`).join(' AND ') || 'true', values }
}

function readRow<C extends Columns>(of: Table<C>, row: Readonly<Record<string, SQLOutputValue>>): Row<C> {
  const values: Record<string, unknown> = {}
  for (const name in of.columns) values[name] = fromSql(of, name, row[name])
  return values as Row<C>
}

function toSql(kind: Kind | undefined, value: unknown): SQLInputValue {
  if (typeof kind === 'object') return JSON.stringify(value)
  if (typeof value === 'boolean') return value ? 1 : 0
  if (value === null || typeof value === 'string' || typeof value === 'number') return value
  if (value instanceof Uint8Array) return value
  throw new TypeError(`${typeof value} cannot be stored.`)
}

function fromSql(of: Table, column: string, value: SQLOutputValue | undefined): unknown {
  const kind = of.columns[column]
  if (kind === 'yes') return value === 1
  if (typeof kind === 'object') return JSON.parse(String(value))
  if (typeof kind === 'function' && !kind(value))
    throw new Error(`${of.name}.${column} holds ${String(value)}.`)
  return value
}
