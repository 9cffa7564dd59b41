import { readFileSync } from 'node:fs'
import { escapeHtml } from '@vellora/records/core/escape-html.ts'
import { type Language, spokenIn, t, wordsLanguage } from '@vellora/records/core/words.ts'
import type { Answer } from './answer.ts'
import type { OpenCall } from './route.ts'

/** Text that is HTML already; everything else is escaped where it is put in. */
export type Html = { readonly html: string }

/** The application's own colours and sizes, light or dark as the browser is. */
const TOKENS = readFileSync(new URL(import.meta.resolve('@vellora/design-system/tokens.css')), 'utf8')

const STYLE = `
  body { font: 16px/1.5 var(--font-sans); color: var(--ink); background: var(--canvas); margin: 0; }
  main { max-width: 26rem; margin: 12vh auto; padding: 2rem; background: var(--surface);
    border-radius: var(--radius-lg); box-shadow: var(--shadow-card); }
  h1 { font-size: 1.5rem; font-weight: 650; line-height: 1.25; letter-spacing: -0.015em; margin: 0 0 1rem; }
  label { display: block; margin: 1rem 0; }
  input, select { display: block; box-sizing: border-box; width: 100%; margin-block-start: 0.25rem; padding: 0.6rem 0.75rem;
    font: inherit; color: inherit; background: var(--surface); border: 1px solid var(--border-control); border-radius: var(--radius-md); }
  button { padding: 0.6rem 1rem; font: inherit; font-weight: 600; color: var(--on-beat); background: var(--beat);
    border: 0; border-radius: var(--radius-md); cursor: pointer; }
  :focus-visible { outline: 2px solid var(--focus); outline-offset: 2px; }
`

export function html(texts: TemplateStringsArray, ...values: readonly (string | Html)[]): Html {
  const filled = texts.map((text, place) => {
    const value = values[place] ?? ''
    return text + (typeof value === 'string' ? escapeHtml(value) : value.html)
  })
  return { html: filled.join('') }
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
</html>
`
  return { status, bytes: page.html, type: 'text/html; charset=utf-8' }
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
