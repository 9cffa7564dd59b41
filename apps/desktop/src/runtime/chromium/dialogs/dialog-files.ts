/*
 * Serves everything that a dialog's page loads, keyed by the path of the request. The document and
 * its script are built anew from the `DialogPage`, while style sheets and fonts are read from disk
 * through a fixed table. Files found here go out through `answer`, which adds the content type and
 * the policy.
 */
import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { escapeHtml } from '@vellora/records/core/escape-html.ts'
import type { Language } from '@vellora/records/core/words.ts'
import { behaveAsApplication } from '../page-manners.ts'
import { runDialog } from './dialog-page.ts'
import type { DialogView } from './dialog-view.ts'

export type DialogPage = {
  readonly title: string
  readonly language: Language
  readonly isMac: boolean
  readonly view: DialogView
}

/**
 * Scripts written into the HTML do not run under this policy, so the dialog's code has to come
 * from `/dialog.js`.
 */
const POLICY = "default-src 'none'; script-src 'self'; style-src 'self'; font-src 'self'; connect-src 'self'"

/**
 * Finds package files and the relative `./dialog.css` alike, starting from this module.
 */
const { resolve } = createRequire(import.meta.url)
const FILES: Readonly<Record<string, readonly [type: string, name: string]>> = {
  '/tokens.css': ['text/css', '@vellora/design-system/tokens.css'],
  '/dialog.css': ['text/css', './dialog.css'],
  '/latin.woff2': [
    'font/woff2',
    '@fontsource-variable/bricolage-grotesque/files/bricolage-grotesque-latin-opsz-normal.woff2',
  ],
  '/hebrew.woff2': ['font/woff2', '@fontsource-variable/rubik/files/rubik-hebrew-wght-normal.woff2'],
}

/** The files that a dialog's page is made of, by their paths. */
export async function dialogFile(path: string, page: DialogPage): Promise<Response> {
  if (path === '/') return answer('text/html; charset=utf-8', html(page))
  if (path === '/dialog.js') return answer('text/javascript; charset=utf-8', script(page))
  // A path outside the table yields no type and no name, and so a 404.
  const [type, name] = FILES[path] ?? []
  return type && name ? answer(type, await readFile(resolve(name))) : new Response(null, { status: 404 })
}

function answer(type: string, body: string | Buffer<ArrayBuffer>): Response {
  return new Response(body, { headers: { 'content-type': type, 'content-security-policy': POLICY } })
}

function html({ title, language }: DialogPage): string {
  return `<!doctype html>
<html lang="${language}" dir="${language === 'he' ? 'rtl' : 'ltr'}">
<meta charset="utf-8">
<title>${escapeHtml(title)}</title>
<link rel="stylesheet" href="/tokens.css">
<link rel="stylesheet" href="/dialog.css">
<body>
<script src="/dialog.js"></script>
`
}

/**
 * Both functions are written out as source text and called in the page, so they cannot reach this
 * module's variables. The view travels as a JSON literal.
 */
function script({ isMac, view }: DialogPage): string {
  return `(${behaveAsApplication})(${isMac});(${runDialog})(${JSON.stringify(view)})`
}
