import { isRecord } from './parsed.ts'

/** Whether two JSON values are equal; the order of an object's members does not count. */
export function sameJson(first: unknown, second: unknown): boolean {
  const pairs: [unknown, unknown][] = [[first, second]]
  for (let pair = pairs.pop(); pair; pair = pairs.pop()) {
    const [a, b] = pair
    if (a === b) continue
    if (Array.isArray(a) && Array.isArray(b)) {
      if (a.length !== b.length) return false
      for (const [place, item] of a.entries()) pairs.push([item, b[place]])
    } else if (isRecord(a) && isRecord(b)) {
      const names = Object.keys(a)
      if (names.length !== Object.keys(b).length || !names.every(name => Object.hasOwn(b, name))) return false
      for (const name of names) pairs.push([a[name], b[name]])
    } else return false
  }
  return true
}
