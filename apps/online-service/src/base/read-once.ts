import type { Store } from './database.ts'

/**
 * The store for one answer that only reads: each question is asked once, however many of the answer's parts ask it. Not
 * to be kept, as it sees no later write.
 */
export function readOnce(store: Store): Store {
  const answers = new Map<object, Map<string, unknown>>()

  /** Tables are told apart by their columns, too. */
  function once<Answer>(about: object, asked: readonly unknown[], ask: () => Answer): Answer {
    const known = answers.get(about) ?? new Map<string, unknown>()
    answers.set(about, known)
    const key = JSON.stringify(asked)
    if (!known.has(key)) known.set(key, ask())
    return known.get(key) as Answer
  }

  const list: Store['list'] = (from, where, order) =>
    once(from, ['list', where, order], () => store.list(from, where, order))
  return {
    ...store,
    list,
    find: (from, where) => list(from, where)[0],
    count: (from, where) => once(from, ['count', where], () => store.count(from, where)),
    select: (from, sql, ...values) => once(from, [sql, values], () => store.select(from, sql, ...values)),
  }
}
