import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import type { FirstUseDownload } from '@vellora/records/costs/cost-ok.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { KOKORO_VOICE_ACTION } from '@vellora/records/recipes/tools/kokoro-voice-step.ts'
import { REMOVE_BACKGROUND_ACTION } from '@vellora/records/recipes/tools/remove-background-step.ts'
import { ESPEAK_NG_KIT } from './espeak-ng-kit.ts'
import { type FirstUseKit, kitBytes, missingKits } from './kit-records.ts'
import { BIREFNET_LITE_KIT, ISNET_KIT, KOKORO_KIT, ONNXRUNTIME_KIT } from './kits.ts'

/** What the receipt calls a kit, by its id. */
const NAMES: Readonly<Record<string, string>> = {
  onnxruntime: 'AI runtime',
  kokoro: 'Kokoro voice',
  'espeak-ng': 'eSpeak NG',
  'birefnet-lite': 'background removal model',
  isnet: 'background removal model',
}

type KitStep = Pick<Step, 'kind' | 'settings'>

/** The kits that a step is known to need before it is made. */
export function kitsOf({ kind, settings }: KitStep): readonly FirstUseKit[] {
  if (kind !== 'built_in') return []
  const { action, model } = fieldsOf(settings)
  if (action === KOKORO_VOICE_ACTION) return [ONNXRUNTIME_KIT, KOKORO_KIT, ESPEAK_NG_KIT]
  if (action !== REMOVE_BACKGROUND_ACTION) return []
  return [ONNXRUNTIME_KIT, model === 'isnet' ? ISNET_KIT : BIREFNET_LITE_KIT]
}

/** What making these steps will download, for the receipt that asks for an OK. */
export async function firstUseDownloadsOf(
  root: string,
  steps: readonly KitStep[],
): Promise<readonly FirstUseDownload[]> {
  const missing = await missingKits(root, [...new Set(steps.flatMap(kitsOf))])
  const downloads = missing.kits.map(kit => {
    const name = NAMES[kit.id]
    return { name: name === undefined ? kit.id : t(name), bytes: kitBytes(kit) }
  })
  return downloads.filter(({ bytes }) => bytes > 0)
}
