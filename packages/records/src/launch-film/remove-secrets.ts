import { escapeRegExp } from '../core/escape-reg-exp.ts'

/** Takes secrets out of a text before anybody reads it, in every form in which a page or a failure may hold them. */
export function removeSecrets(text: string, secrets: readonly string[]): string {
  const forms = secrets.filter(secret => secret !== '').flatMap(formsOf)
  if (forms.length === 0) return text
  // One pass, the longest first: a short secret must not leave the rest of a longer one standing.
  const longestFirst = forms.toSorted((a, b) => b.length - a.length)
  return text.replace(new RegExp(longestFirst.map(escapeRegExp).join('|'), 'g'), '[removed]')
}

function formsOf(secret: string): readonly string[] {
  // Half a character cannot be percent-encoded.
  const whole = secret.toWellFormed()
  const inForm = new URLSearchParams([['', whole]]).toString().slice(1)
  return [
    secret,
    JSON.stringify(secret).slice(1, -1),
    encodeURIComponent(whole),
    inForm,
    inForm.replaceAll('*', '%2A'),
  ]
}
