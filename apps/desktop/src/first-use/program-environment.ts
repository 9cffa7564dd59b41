import { SYSTEM_VARIABLES } from '../programs/kept-variables.ts'

type Environment = Readonly<Record<string, string | undefined>>

/** What programs need of this process's environment. Tokens and settings of ours may lie in the rest. */
const NAMES: readonly string[] = [...SYSTEM_VARIABLES, 'LANG', 'LC_ALL']

/** The environment of a downloaded program; a setting takes the place of a variable of its name. */
export function programEnvironment(
  environment: Environment = process.env,
  settings: Readonly<Record<string, string>> = {},
): Record<string, string> {
  const set = Object.keys(settings).map(name => name.toUpperCase())
  const kept = Object.entries(environment).flatMap(([name, value]) => {
    const known = name.toUpperCase()
    return value !== undefined && NAMES.includes(known) && !set.includes(known)
      ? [[name, value] as const]
      : []
  })
  return { ...Object.fromEntries(kept), ...settings }
}
