/** Which kits the built-in steps need on this Computer, and whether they can be had here. */
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { type Language, spokenIn, t } from '@vellora/records/core/words.ts'
import { TALKING_ICONS_ACTION, TALKING_WORDS_ACTION } from '@vellora/records/footage/talking/talking.ts'
import { talkingPicturesSource } from '@vellora/records/footage/talking/talking-pictures.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { KOKORO_VOICE_ACTION } from '@vellora/records/steps/tools/kokoro-voice-step.ts'
import {
  type BackgroundModel,
  REMOVE_BACKGROUND_ACTION,
} from '@vellora/records/steps/tools/remove-background-step.ts'
import { ESPEAK_NG_KIT, systemEspeakNg } from './espeak-ng-kit.ts'
import { type FirstUseKit, kitProblems, runsOnThisSystem } from './kit-records.ts'
import { BACKGROUND_MODEL_FILES, FLUENT_ICONS_KIT, KOKORO_KIT, ONNXRUNTIME_KIT, YUNET_KIT } from './kits.ts'
import { type FirstUseSettings, standInFolder } from './step-kits.ts'

export type KitStep = Pick<Step, 'kind' | 'settings'>

/** What people are told a kit is, by its id. */
const NAMES: Readonly<Record<string, string>> = {
  onnxruntime: 'AI runtime',
  kokoro: 'Kokoro voice',
  'espeak-ng': 'eSpeak NG',
  'birefnet-lite': 'background removal model',
  isnet: 'background removal model',
  yunet: 'face finder',
  'fluent-icons': '3D pictures',
  'whisper-small': 'song hearer',
  'dinov2-small': 'footage seer',
}

/** eSpeak NG is among them only where its kit runs; elsewhere the system's own is used. */
export function voiceKits(settings?: FirstUseSettings): readonly FirstUseKit[] {
  return [ONNXRUNTIME_KIT, KOKORO_KIT, ...(canBeHad(ESPEAK_NG_KIT, settings) ? [ESPEAK_NG_KIT] : [])]
}

export function backgroundKits(model: BackgroundModel): readonly FirstUseKit[] {
  return [ONNXRUNTIME_KIT, BACKGROUND_MODEL_FILES[model].kit]
}

/** The kits that a step is known to need before it is made. */
export function kitsOf({ kind, settings }: KitStep): readonly FirstUseKit[] {
  if (kind !== 'built_in') return []
  const { action, model } = fieldsOf(settings)
  if (action === KOKORO_VOICE_ACTION) return voiceKits()
  if (action === TALKING_WORDS_ACTION) return [ONNXRUNTIME_KIT, YUNET_KIT]
  // Models and made pictures need the icons too: a topic that gets none keeps its icon.
  if (action === TALKING_ICONS_ACTION)
    return talkingPicturesSource(settings) === 'off' ? [] : [FLUENT_ICONS_KIT]
  if (action !== REMOVE_BACKGROUND_ACTION) return []
  return backgroundKits(model === 'isnet' ? 'isnet' : 'birefnet_lite')
}

export function kitName({ id }: FirstUseKit): string {
  const name = NAMES[id]
  return name === undefined ? id : t(name)
}

export async function whyStepsCannotRunHere(
  steps: readonly KitStep[],
  language: Language = 'en',
): Promise<string | undefined> {
  return whyKitsCannotRun(steps.flatMap(kitsOf), language)
}

/** The ids of the built-in Add-ons that this Computer lacks for good. */
export async function builtInsThatCannotRun(): Promise<readonly string[]> {
  const addons = {
    kokoro: voiceKits(),
    birefnet: backgroundKits('birefnet_lite'),
    isnet: backgroundKits('isnet'),
  }
  const lacking = Object.entries(addons).map(async ([id, kits]) =>
    (await whyKitsCannotRun(kits)) ? [id] : [],
  )
  return (await Promise.all(lacking)).flat()
}

export function noEspeakWords(): string {
  return t(
    "Vellora's free voice needs eSpeak NG, which is not installed on this Computer. Install it with this system's package manager, then try again.",
  )
}

export function isStepAction({ kind, settings }: KitStep, action: string): boolean {
  return kind === 'built_in' && fieldsOf(settings).action === action
}

async function whyKitsCannotRun(kits: readonly FirstUseKit[], language: Language = 'en') {
  const missing = kits.find(kit => !canBeHad(kit))
  if (missing) {
    return spokenIn(language, () =>
      t('This Pipeline needs a download that Vellora does not have for this Computer yet: {name}.', {
        name: kitName(missing),
      }),
    )
  }
  const usesSystemEspeak = kits.includes(KOKORO_KIT) && !kits.includes(ESPEAK_NG_KIT)
  return usesSystemEspeak && !(await systemEspeakNg()) ? spokenIn(language, noEspeakWords) : undefined
}

function canBeHad(kit: FirstUseKit, settings?: FirstUseSettings): boolean {
  return (
    standInFolder(kit, settings) !== undefined || (runsOnThisSystem(kit) && kitProblems(kit).length === 0)
  )
}
