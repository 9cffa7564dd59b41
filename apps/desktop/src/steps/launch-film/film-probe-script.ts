/*
 * Builds, as one string, the script that measures a film from inside its page. The pieces are
 * joined into a single function, so they share its W and H and can use each other's helpers, with
 * DRAWING_IN_PAGE in front of them. The text cannot run until %WIDTH% and %HEIGHT% are replaced by
 * numbers. The functions that measure over time share one timeline: each seeks to a frame before
 * it reads the page, and leaves the film at the last frame it visited.
 */
import { DRAWING_IN_PAGE } from '../drawing/drawing-in-page.ts'

/**
 * String.raw keeps the backslash of /\s+/g, which a plain template would drop and so match the
 * letter s. areaInFrame counts only the part inside the frame: at 1920 by 1080, a box from -100 to
 * 300 across and 0 to 200 down has 300 * 200 = 60000. facts seeks nothing, so it describes the
 * page as it stands. It keeps at most 400 different texts of 200 characters, and allows one pixel
 * of overflow before a text counts as cut.
 */
const PAGE = String.raw`
const ROLES = ['heading', 'pill', 'toast', 'caret', 'logo', 'text', 'background']
const main = () => window.__timelines?.main
const ready = () => typeof main()?.seek === 'function'
const all = selector => [...document.querySelectorAll(selector)]
const drawn = () => all('body *').filter(element => !SKIPPED.has(element.tagName.toUpperCase()))
const roleOf = element => (ROLES.includes(element.dataset.film) ? element.dataset.film : null)
const areaInFrame = ({ left, top, right, bottom }) =>
  Math.max(0, Math.min(right, W) - Math.max(left, 0)) * Math.max(0, Math.min(bottom, H) - Math.max(top, 0))

function labelOf(element) {
  const tag = element.tagName.toLowerCase()
  if (element.id) return tag + '#' + element.id
  if (element.classList.length > 0) return tag + '.' + element.classList[0]
  return element.dataset.handoff ? tag + '[' + element.dataset.handoff + ']' : tag
}

function textsUnder(element) {
  const texts = []
  const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) texts.push(walker.currentNode)
  return texts.filter(text => !SKIPPED.has(text.parentElement.tagName.toUpperCase()))
}

function facts() {
  const rootSeconds = parseFloat(document.querySelector('[data-duration]')?.dataset.duration)
  const texts = textsUnder(document.documentElement).map(text => text.data.replace(/\s+/g, ' ').trim())
  const isCut = element =>
    getComputedStyle(element).textOverflow === 'ellipsis' && element.scrollWidth > element.clientWidth + 1
  return {
    timeline: ready(),
    timelineSeconds: rounded(Number(main()?.duration?.()) || 0),
    rootSeconds: Number.isFinite(rootSeconds) ? rootSeconds : null,
    texts: [...new Set(texts)].filter(Boolean).slice(0, 400).map(text => text.slice(0, 200)),
    cutWithEllipsis: drawn().filter(isCut).map(element => element.textContent.trim().slice(0, 120)).filter(Boolean),
  }
}
`

/**
 * marked only grows and keeps the order of insertion, so an element's number in the frames is its
 * place in elements, even when later frames add more. A mark below 0.05 opacity or off the screen
 * has no row in that frame. camera walks the images from last to first in the document and takes
 * the first that is loaded, shows at least half the frame's area and has an opacity of 0.9 or
 * more.
 */
const TRACE = `
function camera() {
  for (const picture of [...document.images].reverse()) {
    const rectangle = picture.getBoundingClientRect()
    if (!picture.naturalWidth || areaInFrame(rectangle) < (W * H) / 2 || opacityOf(picture) < 0.9) continue
    return [picture.getAttribute('src'), ...boxOf(rectangle), picture.naturalWidth, picture.naturalHeight]
  }
  return null
}

function markOf(element, index) {
  const opacity = opacityOf(element)
  if (opacity < 0.05) return []
  const rectangle = element.getBoundingClientRect()
  return isOnScreen(rectangle) ? [[index, rounded(opacity), ...boxOf(rectangle)]] : []
}

// The runtime's caret is in the page only while it is shown, so the marks are looked for on every frame.
function trace(fps, count) {
  const marked = new Set()
  const frames = []
  const views = []
  for (let frame = 0; frame < count; frame++) {
    seekTo(frame / fps)
    for (const element of all('[data-handoff], [data-film]')) marked.add(element)
    frames.push([...marked].flatMap(markOf))
    views.push(camera())
  }
  const describe = element => ({ handOff: element.dataset.handoff || null, role: roleOf(element), label: labelOf(element) })
  return { elements: [...marked].map(describe), frames, camera: views }
}
`

/**
 * Lines are compared without spaces and without regard to case, and "Hi there" needs 7 shown
 * letters to be found. typed searches from the window's end backwards in steps of two frames,
 * because a line is whole only once its typing is done, and then reads that element at every frame
 * from the start. So letters[0], opacity[0] and caret[0] belong to the frame in from, and all
 * three lists stay empty if no line is found.
 */
const TYPED = String.raw`
const squeezed = text => text.replace(/\s+/g, '')

function lettersOf(line) {
  const isShown = ({ parentElement: own }) => {
    if (getComputedStyle(own).visibility === 'hidden') return false
    for (let each = own; ; each = each.parentElement) {
      const { display, opacity } = getComputedStyle(each)
      if (display === 'none') return false
      if (each === line) return true
      if (Number(opacity) < 0.5) return false
    }
  }
  return textsUnder(line).filter(isShown).reduce((sum, text) => sum + [...squeezed(text.data)].length, 0)
}

function findLine(text) {
  const target = squeezed(text).toLowerCase()
  const found = drawn().filter(
    element =>
      squeezed(element.textContent).toLowerCase() === target &&
      opacityOf(element) >= 0.5 &&
      lettersOf(element) >= [...squeezed(text)].length,
  )
  const ofRuntime = found.filter(element => element.hasAttribute('data-vf'))
  const candidates = ofRuntime.length > 0 ? ofRuntime : found
  return candidates.findLast(element => candidates[0].contains(element))
}

function hasCaretNear(line) {
  const { left, top, right, bottom } = line.getBoundingClientRect()
  return all('[data-film="caret"]').some(caret => {
    const box = caret.getBoundingClientRect()
    const isNear = box.right > left - 80 && box.left < right + 80 && box.bottom > top - 40 && box.top < bottom + 40
    return isNear && isOnScreen(box) && opacityOf(caret) >= 0.3
  })
}

function typed({ text, from, to }, fps) {
  let line
  for (let frame = to; frame >= from && !line; frame -= 2) {
    seekTo(frame / fps)
    line = findLine(text)
  }
  const heading = Boolean(line?.closest('[data-film="heading"]'))
  const probe = { found: Boolean(line), heading, from, letters: [], opacity: [], caret: [] }
  for (let frame = from; line && frame <= to; frame++) {
    seekTo(frame / fps)
    probe.letters.push(lettersOf(line))
    probe.opacity.push(rounded(opacityOf(line) ?? 0))
    probe.caret.push(hasCaretNear(line))
  }
  return probe
}
`

/**
 * Each moment splits the page into groups, which are the words to be read, and others, which might
 * cover them. A typed line becomes a group of its own only if it neither lies in a taken group nor
 * holds one, so a line found twice is taken once. Pictures that fill half the frame or more are
 * left out of the others, and so is what lies inside a background, logo or caret.
 */
const REST = `
const WORDS = '[data-film="heading"], [data-film="text"], [data-film="pill"], [data-film="toast"]'
const NEVER_COVERS = '[data-film="background"], [data-film="logo"], [data-film="caret"]'

// A real input scrolls a long line, so only what lies across it counts.
function across([left, top, width, height], input) {
  const { left: from, right: to } = input.getBoundingClientRect()
  const start = Math.max(left, from)
  return [rounded(start), top, rounded(Math.max(0, Math.min(left + width, to) - start)), height]
}

function groupOf(element, role) {
  const rectangle = element.getBoundingClientRect()
  const ink = inkOf(element, false)
  if (!isOnScreen(rectangle) && !ink) return []
  const input = role === 'typed' ? element.closest('.vf-input[data-vf]') : null
  const seen = box => (box && input ? across(box, input) : box)
  return [{
    role,
    label: labelOf(element),
    opacity: rounded(opacityOf(element)),
    box: seen(boxOf(rectangle)),
    ink: seen(ink),
    clipped: ink && !input ? clippedBy(element, ink) : 0,
    input: input !== null,
  }]
}

function otherOf(element) {
  const opacity = opacityOf(element)
  if (opacity < 0.3) return []
  const other = { label: labelOf(element), opacity: rounded(opacity) }
  if (element.matches('img, video, canvas')) {
    const rectangle = element.getBoundingClientRect()
    const isSmall = isOnScreen(rectangle) && areaInFrame(rectangle) < (W * H) / 2
    return isSmall ? [{ kind: 'media', ...other, box: boxOf(rectangle) }] : []
  }
  const box = inkOf(element, true)
  return box ? [{ kind: 'text', ...other, box }] : []
}

function rest(frames, texts, fps) {
  return frames.map(frame => {
    seekTo(frame / fps)
    const taken = new Map(all(WORDS).filter(each => opacityOf(each) !== null).map(each => [each, roleOf(each)]))
    const isInGroup = element => [...taken.keys()].some(group => group.contains(element))
    for (const line of texts.map(findLine)) {
      if (line && !isInGroup(line) && ![...taken.keys()].some(group => line.contains(group))) taken.set(line, 'typed')
    }
    return {
      seconds: frame / fps,
      groups: [...taken].flatMap(([element, role]) => groupOf(element, role)),
      others: drawn().filter(element => !isInGroup(element) && !element.closest(NEVER_COVERS)).flatMap(otherOf),
    }
  })
}
`

/** An expression that measures a film's page from inside. An element that is not shown has the opacity null. */
export const FILM_PROBE = `((W, H) => {
${DRAWING_IN_PAGE}${PAGE}${TRACE}${TYPED}${REST}
return { ready, facts, camera, trace, typed, rest, seek: seekTo }
})(%WIDTH%, %HEIGHT%)`
