/** How many programs run side by side. More would only share the same cores. */
const AT_ONCE = 4

/**
 * Does the same with every item, a few at a time, and returns the results in the items' order. As in a plain loop, the
 * first failure in that order is thrown, and nothing is begun after a failure; what runs by then is waited for.
 */
export async function mapInParallel<Item, Result>(
  items: Iterable<Item>,
  work: (item: Item, place: number) => Promise<Result>,
  atOnce = AT_ONCE,
): Promise<readonly Result[]> {
  const waiting = [...items].entries()
  const results: Result[] = []
  const failures: { readonly place: number; readonly error: unknown }[] = []

  async function workOn() {
    for (const [place, item] of waiting) {
      try {
        results[place] = await work(item, place)
      } catch (error) {
        failures.push({ place, error })
      }
      if (failures.length > 0) return
    }
  }

  await Promise.all(Array.from({ length: atOnce }, workOn))
  const [first] = failures.toSorted((one, other) => one.place - other.place)
  if (first) throw first.error
  return results
}
