import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { type CarriedStep, spentOfCarried } from '@vellora/records/making/carry-on.ts'
import { withOrders } from '@vellora/records/making/step-orders.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { readJournal } from '../../runner/journal-file.ts'
import { keepLastAnswer } from '../../runner/last-answers.ts'
import { type CarryOnWork, carryOnFromOnline, keptOnline } from '../../runner/post-steps/carry-on.ts'
import { restoreFiles } from '../../runner/post-steps/restore-steps.ts'
import type { RunRecipeOptions } from '../../runner/run-types.ts'
import { forgetWorkingFolder } from '../working-files.ts'
import { hasDamagedJournal } from './damaged-journal.ts'
import type { PostJob } from './making-dependencies.ts'
import { type BroughtRemake, keepPickUpOk, pickUpOkOf } from './pick-up-ok.ts'

/**
 * A remake that came from another Computer begins with the Version that it makes anew, as that one left it online: what
 * lies here of the Post is older. So does one whose journal is damaged. It is brought once for each time that the Post
 * comes here. Returns what was, and throws while that Version, or what the other Computer had paid for, can't be had.
 */
export async function remakeFromOnline(
  { post, deps, signal }: PostJob,
  { steps }: Recipe,
  postFolder: string,
  tools?: readonly StepTool[],
): Promise<BroughtRemake> {
  const { postId, version, work, takeOver, pickedUpAt } = post
  if (work.kind === 'make' || pickedUpAt === undefined) return {}
  const known = await pickUpOkOf(deps.postsFolder, post)
  const isDamaged = await hasDamagedJournal(postFolder)
  if (takeOver !== 'carry_on' && !known.wasDamaged && !isDamaged) return {}
  if (known.brought && !isDamaged) return known.brought
  const kept = { ...known, ...(isDamaged && { wasDamaged: true as const, brought: undefined }) }
  const remake = await keptOnline({ postId, version, steps, tools, signal }, deps)
  // Should this be cut off, the next try has to know that it brings what is online.
  if (isDamaged) await keepPickUpOk(deps.postsFolder, postId, { ...kept, pickedUpAt })
  await forgetWorkingFolder(postFolder)
  const versionBefore = { postId, version: version - 1, steps, tools, postFolder, signal }
  // A remake changes a part of what is there, and all else stays.
  const before = (await carryOnFromOnline({ ...versionBefore, keepsFree: true }, deps)) ?? []
  await bringLastAnswers(versionBefore, deps)
  const { carriedOn } = await readJournal(postFolder)
  const brought = { carriedOn, ...remadeSince(steps, before, remake) }
  if (!signal.aborted) await keepPickUpOk(deps.postsFolder, postId, { ...kept, pickedUpAt, brought })
  return brought
}

/** Lets a remake go on after the steps that the other Computer had finished of it. */
export function remadeElsewhere(
  { post, deps, signal }: PostJob,
  { steps }: Recipe,
  postFolder: string,
  { remade }: BroughtRemake,
  tools?: readonly StepTool[],
): Pick<RunRecipeOptions, 'remadeElsewhere'> {
  if (!remade) return {}
  const { postId, version } = post
  return {
    async remadeElsewhere(there) {
      const online = await keptOnline({ postId, version, steps, tools, signal }, deps)
      const missing = online.carried.filter(({ step, startedAt }) => {
        const entry = ownValue(there, step.id)
        return !entry || entry.startedAt !== startedAt
      })
      const finished = await restoreFiles(postFolder, missing, { download: online.download, signal })
      return { ...online.ordered, ...there, ...finished }
    },
  }
}

/** Where the other Computer's remake went back to, and what it had paid by then. */
function remadeSince(
  steps: Recipe['steps'],
  before: readonly CarriedStep[],
  { carried, ordered }: Awaited<ReturnType<typeof keptOnline>>,
): Pick<BroughtRemake, 'remade'> {
  const remade = carried.filter(({ step, startedAt }) => !isSameMaking(step.id, startedAt, before))
  // A step that it left as it is counts as ordered for as long as its files are not sent again.
  const bought = Object.entries(ordered).filter(([id, { startedAt }]) => !isSameMaking(id, startedAt, before))
  const begun = [...remade.map(({ step }) => step.id), ...bought.map(([id]) => id)]
  // What stands alone after a step that is not known does not tell where it went back to.
  const known = [...carried.map(({ step }) => step.id), ...Object.keys(ordered)]
  const from = steps.find(({ id }) => begun.includes(id) || !known.includes(id))?.id
  const spent = withOrders(spentOfCarried(remade), Object.fromEntries(bought))
  return from === undefined || !begun.includes(from) ? {} : { remade: { from, spent } }
}

/** What the AI steps wrote is there also where the files of a step before them are gone, and they are made again. */
async function bringLastAnswers(
  { postId, version, steps, postFolder }: Pick<CarryOnWork, 'postId' | 'version' | 'steps' | 'postFolder'>,
  { steps: online }: PostJob['deps'],
): Promise<void> {
  const saved = await online.read(postId, version).catch(() => [])
  for (const { step: id, text } of saved) {
    const step = steps.find(each => each.id === id)
    if (step) await keepLastAnswer(postFolder, step, text)
  }
}

/** A step that a remake leaves as it is stands with both Versions. */
function isSameMaking(
  stepId: string,
  startedAt: string | undefined,
  before: readonly CarriedStep[],
): boolean {
  const earlier = before.find(({ step: { id } }) => id === stepId)
  return earlier !== undefined && earlier.startedAt === startedAt
}
