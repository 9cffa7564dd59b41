import type { Language } from '@vellora/records/core/words.ts'
import { embeddedFont } from './embedded-font.ts'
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

const STYLE = `
* { box-sizing: border-box; margin: 0 }
[hidden] { display: none !important }
body { display: flex; height: 100vh; background: #faf6f0; color: #2a1d14; font: 400 23px Loaf, sans-serif }
h1 { font-size: 48px; font-weight: 600; letter-spacing: -0.02em }
h2 { font-size: 32px; font-weight: 600 }
small, label, th { color: #7d6b5c; font-size: 20px; font-weight: 400 }
button, input { height: 60px; padding: 0 26px; border: 2px solid #e6dccf; border-radius: 14px; background: #fff; color: inherit; font: inherit; outline: 0 }
button { font-weight: 500 }
input:focus { border-color: #d9531e }
label { display: grid; gap: 10px } label input { color: #2a1d14; font-size: 23px }
.primary { border-color: #d9531e; background: #d9531e; color: #fff }
.card { padding: 28px 36px; border-radius: 24px; background: #fff; box-shadow: 0 2px 14px #2a1d1410 }
.brand { display: flex; align-items: center; gap: 16px; margin-bottom: 40px; font-size: 36px; font-weight: 600 } .brand svg { width: 56px }
nav { display: flex; flex-direction: column; gap: 8px; width: 340px; padding: 48px 28px; background: #2a1d14; color: #fff4e4 }
nav a { padding: 18px 22px; border-radius: 14px; color: #d8c8b6; text-decoration: none }
nav a[aria-current] { background: #ffffff1c; color: #fff; font-weight: 500 }
nav a:last-child { margin-top: auto; font-size: 19px }
main { flex: 1; padding: 52px 72px } section { display: grid; gap: 30px }
header { display: flex; align-items: center; gap: 16px } header div { flex: 1 } header input { width: 380px }
.counts { display: grid; grid-template-columns: repeat(3, 1fr); gap: 24px } .counts b { display: block; font-size: 52px; font-weight: 600 }
table { width: 100%; border-collapse: collapse; table-layout: fixed } th { padding-bottom: 14px; text-align: start }
th:nth-child(3) { width: 170px } td { height: 64px; border-top: 2px solid #f3ece2 } td:first-child { font-weight: 500 } td:last-child { text-align: end }
td button { height: 46px; font-size: 20px }
.badge { padding: 9px 22px; border-radius: 30px; background: #ddf3e4; color: #17613a; font-size: 20px; font-weight: 500 }
.fresh .badge { background: #ffe6d6; color: #a33a10 }
.scrim { position: fixed; inset: 0; display: grid; place-items: center; background: #2a1d1466 }
form { display: grid; gap: 22px; width: 680px; margin: auto } form.card { padding: 40px 44px } .pair { display: grid; grid-template-columns: 2fr 1fr; gap: 18px } .pair input { width: 100% }
#empty { padding: 200px 0; color: #7d6b5c; text-align: center }
#ovens { display: grid; grid-template: 40px repeat(3, 128px) / 200px repeat(10, 1fr); gap: 18px 10px; align-items: center }
#ovens small { grid-column: span 2 } #ovens b { grid-column: 1; font-weight: 500 }
.batch { display: grid; align-content: center; height: 100%; padding: 0 26px; border-radius: 18px; font-weight: 500 }
.oven-0 { background: #ffdcc4 } .oven-1 { background: #fbecb5 } .oven-2 { background: #d6eedd }`

const SCRIPT = `
const find = selector => document.querySelector(selector)
const rows = () => [...document.querySelectorAll('tbody tr')]
const badge = words => '<span class="badge">' + words + '</span>'
for (const link of document.querySelectorAll('nav a[data-view]')) link.onclick = event => {
  event.preventDefault()
  find('[aria-current]').removeAttribute('aria-current')
  link.setAttribute('aria-current', 'page')
  for (const view of document.querySelectorAll('section')) view.hidden = view.id !== link.dataset.view
}
find('#new').onclick = () => { find('.scrim').hidden = false }
find('form').onsubmit = event => {
  event.preventDefault()
  const row = find('tbody').insertRow(0)
  row.className = 'fresh'
  for (const field of event.target.querySelectorAll('input')) row.insertCell().textContent = field.value
  row.insertCell().innerHTML = badge(WORDS.justAdded)
  const [orders, loaves] = document.querySelectorAll('.counts b')
  orders.textContent = rows().length
  loaves.textContent = Number(loaves.textContent) + 2
  find('.scrim').hidden = true
}
find('[type=search]').oninput = ({ target }) => {
  for (const row of rows()) row.hidden = !row.cells[0].textContent.includes(target.value)
}
for (const button of document.querySelectorAll('td button')) button.onclick = () => { button.outerHTML = badge(WORDS.notified) }
find('#build').onclick = () => { find('#empty').hidden = true; find('#ovens').hidden = false }`

const BRAND = `<div class="brand">${PRODUCT_MARK}${PRODUCT_NAME}</div>`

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
  const counts = ['6', '10', '7:30'].map(
    (count, place) => `<div class="card"><b>${count}</b><small>${words.counts[place]}</small></div>`,
  )
  const rows = words.book.map(
    cells => `<tr><td>${cells.join('</td><td>')}</td><td><button>${words.markReady}</button></td></tr>`,
  )
  const ovens = words.ovens.map((oven, place) => `<b style="grid-row: ${place + 2}">${oven}</b>`)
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
<script>const WORDS = ${JSON.stringify(words)}\n${SCRIPT}</script>`,
  )
}

function page(language: Language, body: string): string {
  return `<!doctype html><html lang="${language}" dir="${language === 'he' ? 'rtl' : 'ltr'}"><meta charset="utf-8">
<title>${PRODUCT_NAME}</title><style>${embeddedFont()}${STYLE}</style><body>${body}</body></html>`
}
