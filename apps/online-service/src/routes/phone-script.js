// The script of the Phone page. The service words the whole list; this signs in, shows it and sends the presses.
const TOKEN = 'vellora-phone'
const READ_EVERY_MS = 2000

const list = document.querySelector('#posts')
const notes = document.querySelectorAll('[data-note]')
/** What was made, or its loading, by the path that names it. */
const media = new Map()
let shown
/** The Post of the last press, and why the service refused it. */
let pressed = {}

const form = document.querySelector('form')
const refusals = document.querySelectorAll('[data-refusal]')

function showNote(name) {
  for (const note of notes) note.hidden = note.dataset.note !== name
}

function ask(path, json) {
  const headers = {
    authorization: `Bearer ${localStorage.getItem(TOKEN)}`,
    'content-type': 'application/json',
  }
  return fetch(path, { headers, ...(json && { method: 'POST', body: json }) })
}

/** The code works once, so it leaves the address at once. */
async function signInByCode() {
  const code = new URLSearchParams(location.hash.slice(1)).get('code')
  if (!code) return
  history.replaceState(null, '', location.pathname)
  await signIn({ code })
}

async function signIn(typed) {
  const answer = await ask('/phones', JSON.stringify(typed))
  const { token, error } = await answer.json()
  if (answer.ok) localStorage.setItem(TOKEN, token)
  for (const refusal of refusals) refusal.hidden = refusal.dataset.refusal !== error
}

async function read() {
  const answer = localStorage.getItem(TOKEN) === null ? undefined : await ask('/phone/posts')
  const isSignedOut = !answer || answer.status === 401
  if (!isSignedOut && !answer.ok) return showNote('unreachable')
  if (isSignedOut) localStorage.removeItem(TOKEN)
  const posts = isSignedOut ? '' : await answer.text()
  showNote(isSignedOut ? 'signed-out' : pressed.refusal)
  if (posts !== shown) list.innerHTML = posts
  shown = posts
  for (const note of list.querySelectorAll('[data-refusal]')) {
    note.hidden = note.dataset.refusal !== pressed.refusal || postOf(note) !== pressed.post
  }
  for (const place of list.querySelectorAll('[data-media]:empty')) void fill(place)
}

function postOf(element) {
  return element.closest('[data-post]').dataset.post
}

/** Loaded media are kept and moved, so that a new list does not load them again. The next reading retries the rest. */
async function fill(place) {
  const path = place.dataset.media
  if (!media.has(path)) media.set(path, load(path))
  const loaded = await media.get(path).catch(() => {
    media.delete(path)
    return []
  })
  if (place.isConnected) place.append(...loaded)
}

async function load(path) {
  const answer = await ask(path)
  if (!answer.ok) throw new Error(`The service answered ${answer.status}.`)
  const { download, pictures = [] } = await answer.json()
  return download ? [videoOf(download.url)] : pictures.map(({ url }) => pictureOf(url))
}

function videoOf(url) {
  // The time makes a phone draw the first frame.
  return Object.assign(document.createElement('video'), {
    src: `${url}#t=0.1`,
    controls: true,
    playsInline: true,
  })
}

function pictureOf(url) {
  return Object.assign(document.createElement('img'), { src: url, alt: '' })
}

function run(work) {
  return work()
    .then(read)
    .catch(() => showNote('unreachable'))
}

async function keepReading() {
  await run(signInByCode)
  setTimeout(keepReading, READ_EVERY_MS)
}

list.addEventListener('click', async ({ target }) => {
  const button = target.closest('button')
  if (!button) return
  button.disabled = true
  await run(async () => {
    const answer = await ask(button.dataset.path, button.dataset.json)
    pressed = { post: postOf(button), refusal: answer.ok ? undefined : (await answer.json()).error }
  })
  button.disabled = false
})

/** Links end after a while, also under a page that stays open. */
function forgetMedia({ target }) {
  const place = target.closest('[data-media]')
  media.delete(place.dataset.media)
  place.replaceChildren()
}
list.addEventListener('error', forgetMedia, true)

form.addEventListener('submit', async event => {
  event.preventDefault()
  const button = form.querySelector('button')
  button.disabled = true
  await run(() => signIn(Object.fromEntries(new FormData(form))))
  button.disabled = false
})

void keepReading()
