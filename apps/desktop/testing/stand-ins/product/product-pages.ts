/*
 * Builds the bakery's two pages as whole HTML strings, in the language asked for. Both go through
 * one frame that puts font and style inside the page, so that it needs no further requests. The
 * order book also carries its own script, placed after the markup so that the elements exist when
 * it runs. That script finds them by the ids, classes and data-view values written here, so both
 * sides must change together.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { pageScript } from '@vellora/records/core/page-script.ts'
import type { Language } from '@vellora/records/core/words.ts'
import { embeddedFont } from './embedded-font.ts'
import { productScript } from './product-script.ts'
import { PRODUCT_MARK, PRODUCT_NAME, PRODUCT_WORDS } from './product-words.ts'

/** Each batch's oven, and its start and length in half hours from four o'clock. */
const BATCHES = [
  [0, 0, 4],
  [0, 5, 3],
  [1, 1, 3],
  [1, 4, 4],
  [2, 0, 3],
  [2, 3, 2],
  [2, 6, 3],
] as const
const HOURS = ['4:00', '5:00', '6:00', '7:00', '8:00']

/**
 * Read once when the module loads, so a missing style sheet already fails the import, and a later
 * edit shows after a restart.
 */
const STYLE = readFileSync(join(import.meta.dirname, 'product-pages.css'), 'utf8')

const BRAND = `<div class="brand">${PRODUCT_MARK}${PRODUCT_NAME}</div>`

/**
 * The field names user and password are the keys by which the server reads the posted form. A
 * refused attempt gets the same form with an alert, and its fields empty.
 */
export function signInPage(language: Language, wasRefused: boolean): string {
  const { title, user, password, refused } = PRODUCT_WORDS[language].signIn
  return page(
    language,
    `<form class="card" method="post" action="/sign-in">${BRAND}${wasRefused ? `<p role="alert">${refused}</p>` : ''}
<label>${user}<input name="user" type="email"></label><label>${password}<input name="password" type="password"></label>
<button class="primary" type="submit">${title}</button></form>`,
  )
}

/** What is changed in it lasts until the page is loaded again. */
export function orderBookPage(language: Language): string {
  const words = PRODUCT_WORDS[language]
  const { what, when } = words.columns
  const heading = (title: string) => `<div><small>${words.day}</small><h1>${title}</h1></div>`
  // The 6 matches the rows of the book. The page's script later replaces it with a fresh count of
  // rows and adds to the 10.
  const counts = ['6', '10', '7:30'].map(
    (count, place) => `<div class="card"><b>${count}</b><small>${words.counts[place]}</small></div>`,
  )
  // Three cells and the button fill the table's four columns; the script builds a newly added row
  // in the same order.
  const rows = words.book.map(
    cells => `<tr><td>${cells.join('</td><td>')}</td><td><button>${words.markReady}</button></td></tr>`,
  )
  const ovens = words.ovens.map((oven, place) => `<b style="grid-row: ${place + 2}">${oven}</b>`)
  // Row 1 and column 1 are left for the hours and the ovens' names, hence the + 2. The batch [1,
  // 4, 4] goes to row 3, column 6 and spans 4 half hours, from six to eight o'clock.
  const batches = BATCHES.map(
    ([oven, from, length], place) =>
      `<div class="batch oven-${oven}" style="grid-area: ${oven + 2} / ${from + 2} / auto / span ${length}">${words.batches[place]}</div>`,
  )
  return page(
    language,
    `<nav>${BRAND}<a href="/" data-view="orders" aria-current="page">${words.orders}</a>
<a href="/" data-view="plan">${words.bakePlan}</a><a href="/sign-out">${words.signOut}</a></nav>
<main><section id="orders">
<header>${heading(words.orders)}<input type="search" aria-label="${words.search}" placeholder="${words.search}"><button id="new" class="primary">${words.newOrder}</button></header>
<div class="counts">${counts.join('')}</div>
<div class="card"><table><thead><tr><th>${words.customer}</th><th>${what}</th><th>${when}</th><th></th></tr></thead><tbody>${rows.join('')}</tbody></table></div>
</section><section id="plan" hidden>
<header>${heading(words.bakePlan)}<button id="build" class="primary">${words.buildPlan}</button></header>
<div class="card"><p id="empty">${words.noPlan}</p><div id="ovens" hidden><i></i><small>${HOURS.join('</small><small>')}</small>${ovens.join('')}${batches.join('')}</div></div>
</section></main>
<div class="scrim" hidden><form class="card"><h2>${words.newOrder}</h2>
<label>${words.customer}<input placeholder="${words.fullName}"></label>
<div class="pair"><label>${what}<input value="${words.usual}"></label><label>${when}<input value="7:30"></label></div>
<button class="primary">${words.saveOrder}</button></form></div>
<script>${pageScript(productScript, { justAdded: words.justAdded, notified: words.notified })}</script>`,
  )
}

function page(language: Language, body: string): string {
  // Hebrew turns the whole page from right to left through dir, and other languages run from left
  // to right.
  return `<!doctype html><html lang="${language}" dir="${language === 'he' ? 'rtl' : 'ltr'}"><meta charset="utf-8">
<title>${PRODUCT_NAME}</title><style>${embeddedFont()}${STYLE}</style><body>${body}</body></html>`
}
