import { inLanguage } from '@vellora/records/making/failure-words.ts'

/** The installer's texts with too few words of their own to be found without being named. */
const SHORT_FORMS = [
  'Downloading · {progress}',
  'Waiting for {name}',
  'Unpacking {name}',
  'Updating {name}',
  'Removing {name}',
  '{name} is installed',
  '{name} is updated',
  '{name} removed',
  "Vellora's Python and {name}",
  '{done} of {total} MB',
  '{done} of {total} GB',
  '{value} MB',
  '{Number} GB',
]

/** A label or a sentence of the Add-on installer, which speaks English, in the window's language. */
export function installerWords(english: string): string {
  // A failed update tells its cause, and then that the old version stays.
  const stays = english.indexOf(' stays at ')
  const cut = stays < 0 ? -1 : english.lastIndexOf('. ', stays)
  const parts = cut < 0 ? [english] : [english.slice(0, cut + 1), english.slice(cut + 2)]
  return parts.map(part => inLanguage(part, SHORT_FORMS) ?? part).join(' ')
}
