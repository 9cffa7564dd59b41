import { platformName } from '../../channels/channel.ts'
import { areStrings, isOneOf, isRecord, type ReadResult } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import {
  AGENT_CAPTION_PLATFORMS,
  type AgentCaptionPlatform,
  readAgentCaptions,
} from '../../posts/captions/agent-captions.ts'
import { type Misfit, misfitsOf, type StepSchema } from '../../recipes/answer-schema.ts'
import { fieldLabel } from './manual-card-text.ts'
import {
  answerPartOf,
  blankCaption,
  blankRequired,
  CAPTIONS_KEY,
  HASHTAGS_KEY,
  type ManualField,
  manualFields,
  type StepAnswer,
} from './manual-fields.ts'

/** An edit that may stand, with the captions that it emptied; or what is wrong with it. */
type CheckedEdit =
  | { readonly value: unknown; readonly emptied?: readonly AgentCaptionPlatform[] }
  | { readonly problem: string }

/** The result with the Maker's edits in it, or everything that keeps them from being saved. */
export function applyManualEdits(
  result: StepAnswer,
  schema: StepSchema,
  edits: StepAnswer,
  besides: readonly string[] = [],
): ReadResult<StepAnswer> {
  const fields = new Map(manualFields(result, schema, besides).map(field => [field.key, field]))
  const checked = Object.entries(edits).map(
    ([key, value]) => [key, checkEdit(key, fields.get(key), value)] as const,
  )
  const refused = checked.flatMap(([, edit]) => ('problem' in edit ? [edit.problem] : []))
  if (refused.length > 0) return { ok: false, problems: refused }
  const values = checked.flatMap(([key, edit]) => ('value' in edit ? [[key, edit.value] as const] : []))
  const edited: StepAnswer = { ...result, ...Object.fromEntries(values) }
  const emptied = checked.flatMap(([, edit]) => ('value' in edit ? (edit.emptied ?? []) : []))
  const blanks = [...blankRequired(manualFields(edited, schema, besides)), ...emptied.map(blankCaption)]
  if (blanks.length > 0) return { ok: false, problems: blanks.map(({ label }) => emptyLine(label)) }
  // A choice that the Maker left alone may be one of the Pipeline's own, which the schema doesn't list.
  const misfits = misfitsOf(answerPartOf(edited, schema, besides), schema).filter(
    ({ path: [key], notAChoice }) => !notAChoice || Object.hasOwn(edits, String(key)),
  )
  return misfits.length > 0 ? { ok: false, problems: misfits.map(plainProblem) } : { ok: true, value: edited }
}

function checkEdit(key: string, field: ManualField | undefined, value: unknown): CheckedEdit {
  if (!field)
    return { problem: t('{fieldLabel} is not part of this result.', { fieldLabel: fieldLabel(key) }) }
  const { label } = field
  switch (field.kind) {
    case 'shown':
      return { problem: t('{label} is shown here and cannot be changed here.', { label }) }
    case 'lines':
      return areStrings(value) ? { value } : { problem: t('{label} is a list of lines.', { label }) }
    case 'captions': {
      const captions = readAgentCaptions(value)
      if (!isRecord(value) || !captions.ok) {
        return { problem: t('{label} is a caption and hashtags for each platform.', { label }) }
      }
      const emptied = AGENT_CAPTION_PLATFORMS.filter(
        platform => field.value[platform] && !captions.value[platform],
      )
      return { value: captions.value, emptied }
    }
    case 'text':
    case 'choice':
      return typeof value === 'string' ? { value } : { problem: t('{label} is text.', { label }) }
  }
}

function emptyLine(label: string): string {
  return t(
    '{label} is empty, so nothing was saved: write it first, or press Change something to have the agent write it.',
    { label },
  )
}

/** What keeps the edited answer from fitting its schema, in the words of the card. */
function plainProblem({ path, problem, missing, notAChoice }: Misfit): string {
  const [field, platform, part] = path
  if (typeof field !== 'string') {
    return t('The change does not fit what this step writes, so it was not saved: {problem}', {
      problem: `the result ${problem}`,
    })
  }
  const isCaptions = field === CAPTIONS_KEY
  if (isCaptions && isOneOf(AGENT_CAPTION_PLATFORMS, missing)) {
    return t('{platformName} has no caption or hashtags.', { platformName: platformName(missing) })
  }
  if (missing !== undefined) {
    const value = fieldLabel(missing).toLowerCase()
    return t('{fieldLabel} has no {thing}.', { fieldLabel: fieldLabel(field), thing: value })
  }
  const name =
    isCaptions && isOneOf(AGENT_CAPTION_PLATFORMS, platform)
      ? `${platformName(platform)} ${part === HASHTAGS_KEY ? HASHTAGS_KEY : 'caption'}`
      : fieldLabel(field)
  return notAChoice ? `${name} is not one of its choices.` : `${name} ${problem}`
}
