/*
 * Checks that a step which finds problems names, for each kind of problem, the step to run again.
 * The type guard decides whether the owners can be returned as typed, while the pass over the
 * names words what is wrong with each.
 */
import { checkedValue, jsonText, type ReadResult } from '../core/parsed.ts'
import { t } from '../core/words.ts'

/** Reads which earlier steps are run again for what a Check finds. */
export function readStepOwners<Name extends string>(
  owners: Readonly<Record<string, unknown>>,
  names: readonly Name[],
  earlierIds?: readonly string[],
): ReadResult<Readonly<Record<Name, string>>> {
  return checkedValue(
    areOwners(owners, names) ? owners : undefined,
    names.map(name => {
      const id = owners[name]
      if (typeof id !== 'string')
        return t('needs owners.{name}, the id of the step to run again for it.', { name })
      // Without earlierIds only the presence of a string id is checked. With ['draft'], an owner
      // 'cut' gives a problem and 'draft' gives false.
      return (
        earlierIds !== undefined &&
        !earlierIds.includes(id) &&
        t('has owners.{name} {given}, which is not an earlier step.', { name, given: jsonText(id) })
      )
    }),
  )
}

function areOwners<Name extends string>(
  owners: Readonly<Record<string, unknown>>,
  names: readonly Name[],
): owners is Readonly<Record<Name, string>> {
  return names.every(name => typeof owners[name] === 'string')
}
