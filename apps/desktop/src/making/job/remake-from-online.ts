import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { readJournal } from '../../runner/journal-file.ts'
import { carryOnFromOnline } from '../../runner/post-steps/carry-on.ts'
import { forgetWorkingFolder } from '../working-files.ts'
import type { PostJob } from './making-dependencies.ts'
import { keepPickUpOk, pickUpOkOf } from './pick-up-ok.ts'

/**
 * A remake that came from another Computer begins with the Version that it makes anew, as that one left it online: what
 * lies here of the Post is older. It is brought once for each time that the Post comes here. Returns what was.
 */
export async function remakeFromOnline(
  { post, deps, signal }: PostJob,
  { steps }: Recipe,
  postFolder: string,
  tools?: readonly StepTool[],
): Promise<StepJournal['carriedOn']> {
  const { postId, version, work, takeOver, pickedUpAt } = post
  if (work.kind === 'make' || takeOver !== 'carry_on' || pickedUpAt === undefined) return undefined
  const { brought } = await pickUpOkOf(deps.postsFolder, post)
  if (brought) return brought.carriedOn
  await forgetWorkingFolder(postFolder)
  await carryOnFromOnline({ postId, version: version - 1, steps, tools, postFolder, signal }, deps)
  const { carriedOn } = await readJournal(postFolder)
  if (!signal.aborted)
    await keepPickUpOk(deps.postsFolder, postId, { pickedUpAt, standIns: {}, brought: { carriedOn } })
  return carriedOn
}
