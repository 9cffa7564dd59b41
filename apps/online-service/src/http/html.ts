import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { escapeHtml } from '@vellora/records/core/escape-html.ts'
import { type Language, spokenIn, t, wordsLanguage } from '@vellora/records/core/words.ts'
import type { Answer } from './answer.ts'
import type { OpenCall } from './route.ts'

/** Text that is HTML already; everything else is escaped where it is put in. */
export type Html = { readonly html: string }

/** The application's own colours and sizes, light or dark as the browser is. */
const TOKENS = readFileSync(new URL(import.meta.resolve('@vellora/design-system/tokens.css')), 'utf8')

const STYLE = readFileSync(join(import.meta.dirname, 'browser-page.css'), 'utf8')

const SCRIPT = readFileSync(join(import.meta.dirname, 'browser-page.js'), 'utf8')

/** Laid unseen over a page of somebody else's, ours would take presses that were meant for that page. */
const NEVER_IN_A_FRAME = { 'content-security-policy': "frame-ancestors 'none'" }

export function html(texts: TemplateStringsArray, ...values: readonly (string | Html)[]): Html {
  const filled = texts.map((text, place) => {
    const value = values[place] ?? ''
    return text + (typeof value === 'string' ? escapeHtml(value) : value.html)
  })
  return { html: filled.join('') }
}

export function all(pieces: readonly Html[]): Html {
  return { html: pieces.map(piece => piece.html).join('') }
}

/** A page for a person's browser, in the words of the language in force. */
export function browserPage(title: string, content: Html, status = 200): Answer {
  const language = wordsLanguage()
  const page = html`<!doctype html>
<html lang="${language}" dir="${language === 'he' ? 'rtl' : 'ltr'}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${t('{title} · Vellora', { title })}</title>
<style>${{ html: TOKENS + STYLE }}</style>
<main>
<h1>${title}</h1>
${content}
</main>
<script type="module">${{ html: SCRIPT }}</script>
</html>
`
  return { status, bytes: page.html, type: 'text/html; charset=utf-8', headers: NEVER_IN_A_FRAME }
}

export function paragraph(text: string): Html {
  return html`<p>${text}</p>`
}

/** Says a page in the language that the browser asks for first. */
export function spoken<Call extends OpenCall>(answer: (call: Call) => Answer): (call: Call) => Answer {
  return call => spokenIn(languageOf(call.request), () => answer(call))
}

/** `reason` is an English text for `t`. */
export function failedPage(request: OpenCall['request'], reason: string, status: number): Answer {
  return spokenIn(languageOf(request), () =>
    browserPage(t('Something went wrong'), paragraph(t(reason)), status),
  )
}

function languageOf({ headers }: OpenCall['request']): Language {
  return /^\s*he\b/i.test(headers['accept-language'] ?? '') ? 'he' : 'en'
}
