import { TOOL_ACCOUNT_NAMES } from '@vellora/records/accounts/tool-accounts.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { isOneOf, isString } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import { COST_TOOLS, type CostTool } from '@vellora/records/costs/cost-tools.ts'
import { type ClipRules, LYRIC_CLIP, parseClipRules } from '@vellora/records/footage/lyric/lyric-parts.ts'
import { LINE_PLAN_KIND } from '@vellora/records/footage/lyric/lyric-render.ts'
import {
  TALKING_ICONS_ACTION,
  TALKING_PLAN_MARK,
  TALKING_RENDER_ACTION,
} from '@vellora/records/footage/talking/talking.ts'
import {
  DEFAULT_TALKING_STYLE,
  readTalkingStyle,
  type TalkingStyle,
} from '@vellora/records/footage/talking/talking-style.ts'
import { LAUNCH_FILM_SCREENS_ACTION } from '@vellora/records/launch-film/launch-film.ts'
import { LAUNCH_FILM_CAPTURE } from '@vellora/records/launch-film/launch-film-capture.ts'
import { parseProductAddress } from '@vellora/records/launch-film/product-address.ts'
import type { Recipe, Step } from '@vellora/records/recipes/recipe.ts'
import { knownAddon } from './known-addons.ts'

export type RecipeStepIcon = 'check' | 'write' | 'image' | 'music' | 'voice' | 'video' | 'text' | 'step'
export type RecipeStepChip = { readonly name: string; readonly tone: 'account' | 'addon' | 'built_in' }

/** One step in the full list. `name` and `does` are as the Recipe has them; the other words are translated. */
export type RecipeStepRow = {
  readonly id: string
  readonly number: number
  readonly name: string
  readonly does: string | null
  readonly setting: string | null
  readonly model: string | null
  readonly effort: string | null
  readonly icon: RecipeStepIcon
  readonly chip: RecipeStepChip
  readonly paid: CostTool | null
  readonly tunable: boolean
  /** Only the website capture step has one, which may be empty. */
  readonly address: string | null
  /** Only on a step that cuts a clip; null for its default length. */
  readonly clipSeconds?: number | null
  readonly talkingStyle?: TalkingStyle
}

/** What a Member changes of one step. Null is the default. */
export type StepTuning = {
  readonly does?: string
  readonly model?: string | null
  readonly effort?: string | null
  readonly address?: string
  readonly clipSeconds?: number | null
  readonly talkingStyle?: TalkingStyle
}

export const CLIP_LENGTHS: readonly number[] = [15, 20, 30, 45, 60]
/** A clip is cut at the song's lines, so it needs room around the length that was asked for. */
const CLIP_LEEWAY_SECONDS = 5

const PICTURE_TOOLS = ['higgsfield', 'canva', 'grok']
/** Built-in tools by their step's action. The names are for `t`. */
const BUILT_IN_TOOLS: Readonly<Record<string, string>> = {
  align_lyrics: 'Lyric timing',
  chatterbox_voice: 'Chatterbox',
  cut_footage: 'FFmpeg',
  general_drawing: 'HyperFrames',
  kokoro_voice: 'Kokoro voice',
  launch_film_render: 'HyperFrames',
  picture_reel: 'FFmpeg',
  talking_cut: 'FFmpeg',
  talking_words: 'Caption timing',
  transcribe_words: 'Caption timing',
}

export function recipeStepRows(steps: readonly Step[]): readonly RecipeStepRow[] {
  return steps.map((step, index) => ({
    id: step.id,
    number: index + 1,
    name: step.name,
    does: step.does ?? null,
    setting: settingLine(step),
    model: step.model ?? null,
    effort: step.effort ?? null,
    icon: recipeStepIcon(step),
    chip: recipeStepChip(step),
    paid: step.kind === 'tool' && isOneOf(COST_TOOLS, step.tool) ? step.tool : null,
    tunable: isTunable(step),
    address: isWebsiteStep(step) ? settingText(step, 'address') : null,
    ...(isClipStep(step) && { clipSeconds: clipSecondsOf(step) }),
    ...(isTalkingStyleStep(step) && { talkingStyle: talkingStyleOf(step) }),
  }))
}

export function recipeStepIcon(step: Step): RecipeStepIcon {
  const action = settingText(step, 'action')
  switch (step.kind) {
    case 'check':
      return 'check'
    case 'ai':
      return 'write'
    case 'tool':
      if (isOneOf(PICTURE_TOOLS, step.tool)) return 'image'
      return action === 'compose_music' ? 'music' : 'voice'
    default:
      if (action.includes('render')) return 'video'
      return /transcribe|align/.test(action) ? 'text' : 'step'
  }
}

export function recipeStepChip(step: Step): RecipeStepChip {
  if (step.kind === 'ai') return { name: t('AI Account'), tone: 'account' }
  if (step.kind === 'tool') return { name: toolName(step.tool), tone: 'account' }
  const addon = knownAddon(settingText(step, 'addon'))?.name
  if (addon) return { name: t('{addon} · Add-on', { addon }), tone: 'addon' }
  const tool = builtInToolName(step)
  return { name: tool ? t('{tool} · Built in', { tool }) : t('Built in'), tone: 'built_in' }
}

/** The Recipe with one step tuned. A Talking style also reaches the steps that fetch and plan its 3D pictures. */
export function withStepTuning<Tuned extends Recipe>(
  recipe: Tuned,
  stepId: string,
  tuning: StepTuning,
): Tuned {
  const tuned = recipe.steps.find(({ id }) => id === stepId)
  if (!tuned) return recipe
  if (tuning.talkingStyle === undefined || !isTalkingStyleStep(tuned)) {
    return { ...recipe, steps: recipe.steps.map(step => (step === tuned ? tunedStep(step, tuning) : step)) }
  }
  const read = readTalkingStyle(tuning.talkingStyle)
  if (!read.ok) return recipe
  const style = read.value
  const steps = recipe.steps.map(step => {
    if (followsTalkingPictures(step)) return withSettings(step, { pictures: style.pictures })
    return step === tuned ? withSettings(step, { style }) : step
  })
  return { ...recipe, steps }
}

function tunedStep(step: Step, tuning: StepTuning): Step {
  if (!isTunable(step)) return step
  const { address, clipSeconds } = tuning
  if (isWebsiteStep(step)) {
    const fits = address !== undefined && address.length <= LAUNCH_FILM_CAPTURE.addressChars
    return fits ? withSettings(step, { address: address.trim() }) : step
  }
  const setsClip =
    isClipStep(step) &&
    (clipSeconds === null || (clipSeconds !== undefined && CLIP_LENGTHS.includes(clipSeconds)))
  const {
    does: ownDoes,
    model: ownModel,
    effort: ownEffort,
    ...rest
  } = setsClip ? withSettings(step, { clip: clipOf(clipSeconds) }) : step
  const { does = ownDoes, model = ownModel, effort = ownEffort } = { ...tuning, does: tuning.does?.trim() }
  return { ...rest, ...(does && { does }), ...(model && { model }), ...(effort && { effort }) }
}

function withSettings(step: Step, settings: Step['settings']): Step {
  return { ...step, settings: { ...step.settings, ...settings } }
}

/** The Talking style has an editor of its own beside the list, so its step has no Edit. */
function isTunable(step: Step): boolean {
  return step.kind === 'ai' || isWebsiteStep(step)
}

function isWebsiteStep({ kind, settings }: Step): boolean {
  return kind === 'built_in' && settings.action === LAUNCH_FILM_SCREENS_ACTION
}

function isClipStep({ kind, settings }: Step): boolean {
  return kind === 'ai' && settings.lyricMotion === LINE_PLAN_KIND
}

function isTalkingStyleStep({ kind, settings }: Step): boolean {
  return kind === 'built_in' && settings.action === TALKING_RENDER_ACTION
}

function followsTalkingPictures({ kind, settings }: Step): boolean {
  return kind === 'ai' ? settings.talking === TALKING_PLAN_MARK : settings.action === TALKING_ICONS_ACTION
}

function clipOf(seconds: number | null): ClipRules {
  return seconds === null
    ? LYRIC_CLIP
    : { minSeconds: seconds - CLIP_LEEWAY_SECONDS, maxSeconds: seconds + CLIP_LEEWAY_SECONDS }
}

function clipSecondsOf({ settings }: Step): number | null {
  const read = parseClipRules(settings.clip)
  if (!read.ok) return null
  const { minSeconds, maxSeconds } = read.value
  return (
    CLIP_LENGTHS.find(
      seconds => clipOf(seconds).minSeconds === minSeconds && clipOf(seconds).maxSeconds === maxSeconds,
    ) ?? null
  )
}

function talkingStyleOf({ settings }: Step): TalkingStyle {
  const read = readTalkingStyle(settings.style)
  return read.ok ? read.value : DEFAULT_TALKING_STYLE
}

function settingLine(step: Step): string | null {
  if (isWebsiteStep(step)) {
    const address = parseProductAddress(step.settings.address)
    return address.ok ? address.value.host : null
  }
  const seconds = isClipStep(step) ? clipSecondsOf(step) : null
  return seconds === null ? null : t('About {seconds} s', { seconds })
}

function toolName(tool: string | undefined): string {
  if (tool === undefined) return t('Tool')
  return ownValue(TOOL_ACCOUNT_NAMES, tool) ?? (tool === 'grok' ? 'Grok' : tool)
}

function builtInToolName(step: Step): string | undefined {
  const action = settingText(step, 'action')
  if (action === 'remove_background') return knownAddon(settingText(step, 'model'))?.name
  const name = ownValue(BUILT_IN_TOOLS, action)
  return name && t(name)
}

function settingText({ settings }: Step, key: string): string {
  const value = settings[key]
  return isString(value) ? value : ''
}
