import type { Route } from './route.ts'

export type Found = { readonly route: Route; readonly path: (name: string) => string }

const PLACE = /\{(\w+)\}/g

/** Finds the route of a call. A written word in a path wins over a place that takes any word. */
export function createRouter(routes: readonly Route[]): (method: string, path: string) => Found | undefined {
  const known = new Set<string>()
  for (const { method, path } of routes) {
    const shape = `${method} ${path.replace(PLACE, '{}')}`
    if (known.has(shape)) throw new Error(`Two routes answer ${method} ${path}.`)
    known.add(shape)
  }
  const entries = routes
    .map(route => ({ route, pattern: patternOf(route.path) }))
    .toSorted((first, second) => (first.route.path < second.route.path ? -1 : 1))

  return (method, path) => {
    for (const { route, pattern } of entries) {
      const match = route.method === method ? pattern.exec(path) : null
      const values = match && decoded(match.groups ?? {})
      if (values) return { route, path: name => namedPlace(route, values, name) }
    }
    return undefined
  }
}

/** "{" sorts behind every letter and digit, which puts written words first. */
function patternOf(path: string): RegExp {
  const source = path.replaceAll('.', '\\.').replace(PLACE, '(?<$1>[^/]+)')
  return new RegExp(`^${source}$`)
}

function decoded(places: Readonly<Record<string, string>>): ReadonlyMap<string, string> | undefined {
  try {
    return new Map(Object.entries(places).map(([name, value]) => [name, decodeURIComponent(value)]))
  } catch {
    return undefined
  }
}

function namedPlace(route: Route, values: ReadonlyMap<string, string>, name: string): string {
  const value = values.get(name)
  if (value === undefined) throw new Error(`${route.path} has no place {${name}}.`)
  return value
}
