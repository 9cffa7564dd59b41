/*
 * Works out where an Add-on could serve the steps of a Page's Pipelines, and puts that into
 * sentences. A Recipe's step is first reduced to a kind of step and the tool that makes it, and
 * both questions asked here start from such pairs. One asks the router whether something not yet
 * installed would do a step better or cheaper, and stops at the first hit. The other starts from a
 * given Add-on and describes what it would change in each Pipeline that has not ended. Nothing is
 * stored: standings, the catalogue and the dismissed ids come in as arguments.
 */
import { ADDON_STEP_NAMES, type AddonEntry, type AddonStep } from '@vellora/records/addons/addon-entry.ts'
import { standingOf } from '@vellora/records/addons/addons-page.ts'
import { stepOptions } from '@vellora/records/addons/routing/router.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import { isInstallable } from '@vellora/records/agent/changes/addon-world.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PipelineState } from '@vellora/records/pipelines/pipeline.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { CHATTERBOX_ADDON } from '@vellora/records/steps/tools/chatterbox-voice-step.ts'
import { KOKORO_VOICE_ACTION } from '@vellora/records/steps/tools/kokoro-voice-step.ts'
import { TRANSCRIBE_ACTION } from '@vellora/records/steps/transcribe-step.ts'
import type { AddonsHere } from './addons.ts'

/** A kind of step in a Recipe, and the tool that makes it now. */
export type AddonStepUse = { readonly step: AddonStep; readonly by: string }

export type PipelineSteps = {
  readonly pipelineId: string
  readonly pipelineName: string
  readonly state: PipelineState
  readonly steps: readonly AddonStepUse[]
  /** The tools that its Recipe saved, which know a step's need and the tool's name. */
  readonly tools?: readonly Pick<StepTool, 'step' | 'tool' | 'toolName' | 'need'>[]
}

export type AddonSuggestion = Readonly<Record<'addonId' | 'pipelineId' | 'reason' | 'saves', string>>

export type AddonHelps = {
  readonly heading: string
  readonly pipelines: readonly {
    readonly pipelineId: string
    readonly pipelineName: string
    readonly changes: readonly string[]
  }[]
  readonly none?: string
}

/**
 * Keyed by `unknown`, so that whatever a step's settings hold as their action can be looked up
 * without a check; a miss gives `undefined`.
 */
const BUILT_IN_USES: ReadonlyMap<unknown, AddonStepUse> = new Map([
  [TRANSCRIBE_ACTION, { step: 'captions', by: 'transcriber' }],
  [KOKORO_VOICE_ACTION, { step: 'voice', by: 'kokoro' }],
  ['chatterbox_voice', { step: 'voice', by: CHATTERBOX_ADDON }],
])

/**
 * `better` and `close` end the reason of a suggestion, as in "Chatterbox is free and sounds
 * close". `still` follows "would be free and" in a change line, hence the plural-friendly form.
 */
const SOUNDS = { better: 'sounds better', close: 'sounds close', still: 'still sound good' }
const READS = { better: 'reads better', close: 'reads close', still: 'still read well' }
const LOOKS = { better: 'looks better', close: 'looks close', still: 'still look good' }

/** For `t`. */
const STEP_PHRASES: Readonly<Record<AddonStep, typeof LOOKS & { readonly words: string }>> = {
  voice: { words: 'its voice', ...SOUNDS },
  music_and_sound: { words: 'its music and sound', ...SOUNDS },
  captions: { words: 'its captions', ...READS },
  video_clips: { words: 'its video clips', ...LOOKS },
  pictures: { words: 'its pictures', ...LOOKS },
  editing: { words: 'its editing', ...LOOKS },
  motion: { words: 'its motion', ...LOOKS },
  three_d: { words: 'its 3D', ...LOOKS },
  ideas: { words: 'its ideas', ...READS },
}

/**
 * Compared with the mean of quality and fit, and reaching it is enough: 5 and 3 pass with 4, while
 * 4 and 3 fall short with 3.5.
 */
const GOOD_SCORE = 4

/**
 * `undefined` means that the step belongs to no Add-on known here, so a caller has to leave it
 * out. Which field decides depends on the kind: the action for built-in steps, a page flag that
 * must be exactly `true` for AI steps, and the tool's name for the others.
 */
export function addonStepOf({
  kind,
  tool,
  settings,
}: Pick<Step, 'kind' | 'tool' | 'settings'>): AddonStepUse | undefined {
  if (kind === 'built_in') return BUILT_IN_USES.get(settings.action)
  if (kind === 'ai')
    return settings.hyperframesPage === true ? { step: 'motion', by: 'hyperframes' } : undefined
  if (kind !== 'tool') return undefined
  // Its steps are split by action: composing music is sound, and whatever else it does counts as
  // voice.
  if (tool === 'elevenlabs') {
    return { step: settings.action === 'compose_music' ? 'music_and_sound' : 'voice', by: tool }
  }
  return tool === 'higgsfield' || tool === 'canva' ? { step: 'pictures', by: tool } : undefined
}

/** The first Add-on that is worth installing for one of the Pipelines. */
export function addonSuggestion(
  here: AddonsHere,
  pipelines: readonly PipelineSteps[],
  notNow: readonly string[],
): AddonSuggestion | undefined {
  // Pipelines, and the steps in them, are tried in the order given, so the caller's order decides
  // which suggestion wins when several would do.
  for (const pipeline of pipelines.filter(({ state }) => state !== 'ended')) {
    for (const use of pipeline.steps) {
      const suggestion = suggestionFor(use, pipeline, here, notNow)
      if (suggestion) return suggestion
    }
  }
  return undefined
}

/** What an Add-on would change of a step that `now` makes. */
export function addonStepChangeLine(
  entry: AddonEntry,
  use: AddonStepUse,
  now: AddonEntry | undefined,
): string {
  const { name } = entry
  const step = t(ADDON_STEP_NAMES[use.step])
  if (use.by === entry.id) return t('{step} comes from {name} now.', { step, name })
  // Carries its own leading space, so that the templates can put it straight after the full stop
  // and an empty value leaves no gap. It warns only when Hebrew would be lost, not when the
  // present tool lacks it too.
  const noHebrew = now?.hebrew && !entry.hebrew ? ` ${t('{name} does not work in Hebrew.', { name })}` : ''
  if (entry.cost.kind !== 'free')
    return t('{step} could also come from {name}.{noHebrew}', { step, name, noHebrew })
  // From here on the entry is free. Against a free or unknown tool the price is no argument, so
  // `{price}` is filled with a gain in Hebrew instead, or with nothing.
  if (!now || now.cost.kind === 'free') {
    const value = now && !now.hebrew && entry.hebrew ? t(', and it works in Hebrew') : ''
    return t('{step} could use {name} as well{price}.{noHebrew}', { step, name, price: value, noHebrew })
  }
  // An entry without a score for this step counts as 0 and 0, and so ends as "not as good".
  const { quality = 0, fit = 0 } = entry.steps.find(score => score.step === use.step) ?? {}
  const value =
    (quality + fit) / 2 >= GOOD_SCORE
      ? t(' and {still}', { still: t(STEP_PHRASES[use.step].still) })
      : t(', though not as good as {name}', { name: now.name })
  return t('{step} would be free{more}.{noHebrew}', { step, more: value, noHebrew })
}

/**
 * Gives `undefined` for an Add-on that is not listed. Otherwise either `pipelines` has entries, or
 * it is empty and `none` says so.
 */
export function addonHelpsPipelines(
  entry: AddonEntry,
  entries: readonly AddonEntry[],
  pageName: string,
  pipelines: readonly PipelineSteps[],
): AddonHelps | undefined {
  if (entry.status.state !== 'listed') return undefined
  const heading = t('For {pageName}', { pageName })
  const helped = pipelines
    .filter(({ state }) => state !== 'ended')
    .map(({ pipelineId, pipelineName, steps }) => ({
      pipelineId,
      pipelineName,
      changes: changesOf(entry, steps, entries),
    }))
    .filter(({ changes }) => changes.length > 0)
  if (helped.length > 0) return { heading, pipelines: helped }
  const [example] = entry.makes
  const value = example ? ` ${t('It would add a new kind of Post: {example}.', { example: t(example) })}` : ''
  return {
    heading,
    pipelines: [],
    none: t('No Pipeline of this Page has a step it helps yet.{more}', { more: value }),
  }
}

function changesOf(entry: AddonEntry, uses: readonly AddonStepUse[], entries: readonly AddonEntry[]) {
  // Two uses of the same kind of step give one line, and the first is the one compared. With a
  // voice by ElevenLabs and then one by Kokoro, the line speaks of ElevenLabs.
  return uses
    .filter(use => entry.steps.some(({ step }) => step === use.step))
    .filter((use, index, scored) => scored.findIndex(({ step }) => step === use.step) === index)
    .map(use =>
      addonStepChangeLine(
        entry,
        use,
        entries.find(({ id }) => id === use.by),
      ),
    )
}

function suggestionFor(
  { step, by }: AddonStepUse,
  { pipelineId, pipelineName, tools = [] }: PipelineSteps,
  { entries, standings, computer }: AddonsHere,
  notNow: readonly string[],
): AddonSuggestion | undefined {
  const stateOf = (entry: AddonEntry) => standingOf(entry, standings).state
  // Put-away Add-ons are taken out before the router chooses, not after, so that another can still
  // be named in their place. The tool in use and those that are ready stay in, even when their id
  // is in `notNow`.
  const considered = entries.filter(
    entry =>
      entry.id === by ||
      stateOf(entry) === 'ready' ||
      (isInstallable(entry, computer) && !notNow.includes(entry.id)),
  )
  const phrases = STEP_PHRASES[step]
  const saved = tools.find(tool => tool.step === step && tool.tool === by)
  // The saved need is spread last and so wins over the defaults; without one, the step is asked
  // for in general words and without Hebrew.
  const need = { step, words: phrases.words, hebrew: false, ...saved?.need }
  const { wouldDo } = stepOptions(need, by, { entries: considered, standings, computer })
  const addon = entries.find(({ id }) => id === wouldDo?.tool.addonId)
  // The standing must be `none`: an Add-on that is already being installed is not suggested again.
  if (wouldDo?.action !== 'install' || !addon || stateOf(addon) !== 'none') return undefined

  // Falls back from the name saved with the Recipe to the catalogue's name, and at last to the
  // bare id.
  const using = saved?.toolName ?? entries.find(({ id }) => id === by)?.name ?? by
  const reason = t('{pipelineName} uses {using} for {purpose}. {name} is {price} and {how}.', {
    pipelineName,
    using,
    purpose: t(phrases.words),
    name: addon.name,
    price: wouldDo.tool.cost === 'free' ? t('free') : t('on your plan'),
    how: t(wouldDo.quality === 'Better' ? phrases.better : phrases.close),
  })
  const saves = wouldDo.saves
    ? t('Saves the {using} credits of every Post', { using })
    : t('A step up from {using}', { using })
  return { addonId: addon.id, pipelineId, reason, saves }
}
