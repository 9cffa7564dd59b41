import { basename, dirname, join } from 'node:path'
import { readVisualScript } from '@vellora/examples/storybook/layout-answer.ts'
import { NO_MEMORY, type StoryMemory } from '@vellora/examples/storybook/story-memory.ts'
import {
  isTextStepKind,
  prepareTextStep,
  TEXT_STEP_KINDS,
  type TextStepKind,
} from '@vellora/examples/storybook/storybook-text.ts'
import type { PreparedTextStep } from '@vellora/examples/storybook/text-step-settings.ts'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import {
  checkPipelineRules,
  type PostTextRules,
  readPostText,
} from '@vellora/records/checks/pipeline-rules.ts'
import { fieldsOf, jsonText } from '@vellora/records/core/parsed.ts'
import { englishText, type Sentence, sentence, sentences } from '@vellora/records/core/sentence.ts'
import type { RulesLook } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import type { IdeaStats } from '@vellora/records/stats/idea-stats.ts'
import { messageOf } from '../../base/error-message.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { wordingOf } from '../../base/worded-error.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { AnswerRefused } from '../../runner/step-failures.ts'
import { failingForGood, writeJson } from '../../runner/step-io.ts'
import { readLibraryPlates } from '../media-steps/library-pictures-step.ts'
import { makeContactSheet } from '../pictures/plates-sheet.ts'
import { brokenRule } from './broken-rule.ts'

export type StorybookTextDeps = {
  readonly ai: StepExecutor
  readonly account: AiAccount
  readonly rules: RulesLook['rules'] & PostTextRules
  readonly ffmpeg: FfmpegPrograms
  readonly stats?: () => Promise<IdeaStats | undefined>
  /** Takes the Pipeline's next waiting idea for this Post. */
  readonly takeIdea?: (signal: AbortSignal) => Promise<string | undefined>
  /** What the Pipeline's past Posts were about. */
  readonly remember?: (signal: AbortSignal) => Promise<StoryMemory>
}

const SHEET_FILE = 'sheet.jpg'

/** The four AI steps that write a storybook Reel: its idea, script, visual script and layout. */
export function storybookTextStep(deps: StorybookTextDeps): StepExecutor {
  const { ai, rules } = deps
  return async (step, context) => {
    if (step.settings.storybook === undefined) return ai(step, context)
    const { output, signal } = context
    const lead = sentence('Step "{id}"', { id: step.id })
    const kind = kindOf(step, deps.account)
    const plates = kind === 'layout' && context.inputs.length === 2 ? context.inputs[1] : undefined
    const sheet = join(dirname(output), SHEET_FILE)
    const inputs = await Promise.all(
      context.inputs.map((file, at) =>
        file === plates ? sheet : readJsonFile(file, step.reads[at] ?? file),
      ),
    )
    if (plates !== undefined && (await readLibraryPlates(plates))) inputs[0] = withoutLife(inputs[0])
    const memory = await memoryFor(kind, deps, signal)
    const { prompt, schema, finish } = failingForGood(
      () =>
        prepareTextStep({
          kind,
          prompt: step.prompt ?? '',
          settings: step.settings,
          inputs,
          memory,
          postId: basename(context.postFolder),
          ...(rules.themes.length > 0 && { rotation: { themes: rules.themes, rest: rules.themeRest } }),
        }),
      lead,
    )
    if (plates !== undefined) {
      const files = readVisualScript(inputs[0]).shots.map(({ plate }) => join(plates, plate))
      await makeContactSheet({ plates: files, output: sheet, ffmpeg: deps.ffmpeg.ffmpeg, signal })
    }

    await ai({ ...step, prompt, settings: { ...step.settings, ...(schema && { schema }) } }, context)
    const finished = finishAnswer(finish, await readJsonFile(output, "the agent's answer"), lead)
    if (kind === 'script') checkRules(finished, rules, memory, lead)
    await writeJson(output, finished)
  }
}

function kindOf({ id, settings: { storybook: mark } }: Step, account: AiAccount): TextStepKind {
  if (!isTextStepKind(mark)) {
    throw new PermanentStepFailure(
      sentence('Step "{id}" has storybook {mark}, which is not {known}.', {
        id,
        mark: jsonText(mark),
        known: TEXT_STEP_KINDS.join(', '),
      }),
    )
  }
  if (mark === 'layout' && account !== 'claude') {
    throw new PermanentStepFailure(
      sentence(
        'Step "{id}" shows the AI the paintings on a contact sheet, and only Claude can look at one: Vellora does not pass pictures to Codex yet. Make this Post with Claude as the AI Account.',
        { id },
      ),
    )
  }
  return mark
}

/** What moves was chosen for the planned paintings. The owner's own photos stay as they are. */
function withoutLife(visual: unknown): unknown {
  const { shots, ...others } = fieldsOf(visual)
  return Array.isArray(shots)
    ? { ...others, shots: Array.from(shots, (shot: unknown) => ({ ...fieldsOf(shot), life: [] })) }
    : visual
}

async function memoryFor(
  kind: TextStepKind,
  deps: StorybookTextDeps,
  signal: AbortSignal,
): Promise<StoryMemory> {
  if (kind !== 'idea' && kind !== 'script') return NO_MEMORY
  const [stats, idea] = kind === 'idea' ? await Promise.all([deps.stats?.(), deps.takeIdea?.(signal)]) : []
  const past = (await deps.remember?.(signal)) ?? NO_MEMORY
  return { ...past, ideas: idea ? [idea] : [], ...(stats && { stats }) }
}

function finishAnswer(finish: PreparedTextStep['finish'], answer: unknown, lead: Sentence): unknown {
  try {
    return finish(answer)
  } catch (cause) {
    throw new AnswerRefused(sentences(lead, wordingOf(cause)), [messageOf(cause)], { cause })
  }
}

function checkRules(script: unknown, rules: PostTextRules, { scripts }: StoryMemory, lead: Sentence): void {
  const words = readPostText(script)
  if (!words.ok) return
  const pastQuotes = scripts.map(({ quote }) => quote)
  const broken = checkPipelineRules(words.value, rules, pastQuotes).map(brokenRule)
  if (broken.length > 0) {
    throw new AnswerRefused(
      sentences(lead, 'wrote a script that breaks the rules:', ...broken),
      broken.map(englishText),
    )
  }
}
