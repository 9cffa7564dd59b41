import { checkedValue, fieldsOf, jsonText, type ReadResult } from '../../core/parsed.ts'
import { otherSettings, type WrittenStep, writesOther } from '../../recipes/step-settings.ts'

export const CHATTERBOX_VOICE_ACTION = 'chatterbox_voice'
export const CHATTERBOX_ADDON = 'chatterbox'
/** The language is taken from the narration. */
export const CHATTERBOX_AUTO_LANGUAGE = 'auto'

const LANGUAGE_CODE = /^[a-z]{2}$/

export function parseChatterboxVoiceStep({
  settings: written,
  reads = [],
  writes,
}: WrittenStep): ReadResult<{ readonly language: string }> {
  const settings = fieldsOf(written)
  const { action, addon = CHATTERBOX_ADDON, language = CHATTERBOX_AUTO_LANGUAGE } = settings
  const isLanguage =
    typeof language === 'string' && (language === CHATTERBOX_AUTO_LANGUAGE || LANGUAGE_CODE.test(language))
  return checkedValue(isLanguage ? { language } : undefined, [
    action !== CHATTERBOX_VOICE_ACTION &&
      `needs settings.action "chatterbox_voice", the action that speaks the narration with Chatterbox (it has ${jsonText(action)}).`,
    addon !== CHATTERBOX_ADDON &&
      `has settings.addon ${jsonText(addon)}, but this step speaks with the Add-on "chatterbox".`,
    !isLanguage &&
      `has settings.language ${jsonText(language)}, which is not "auto" or a two-letter language such as "he" or "en".`,
    ...otherSettings(settings, ['action', 'addon', 'language']).map(
      name =>
        `has the setting "${name}", which the Chatterbox voice does not take (only addon and language).`,
    ),
    reads.length !== 1 &&
      `reads exactly one file, the script with the narration, and it reads ${reads.length}.`,
    writesOther(writes, '.wav') &&
      `writes "${writes}", but the Chatterbox voice is a WAV file, so the file it writes must end in .wav.`,
  ])
}
