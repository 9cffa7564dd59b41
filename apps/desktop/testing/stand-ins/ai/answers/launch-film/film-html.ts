/*
 * Builds the HTML page of the launch film around a story that is already timed. The markup gives
 * its elements ids made from the story's shots and features, and the page's script finds them by
 * those ids to animate them on one paused timeline. Colours are worked out once by `inkOn`, which
 * also serves `filmLook`, so typed lines and page agree. The page's scripts run in order: the
 * plan's, the pill's hold, then the animation that reads both.
 */
import type { LaunchFilmBrief } from '@vellora/records/launch-film/brief.ts'
import type { CaptureBox } from '@vellora/records/launch-film/screens.ts'
import { contrastRatio, TEXT_CONTRAST } from '@vellora/records/text-style/contrast.ts'
import { embeddedFont } from '../../../product/embedded-font.ts'
import { PRODUCT_MARK } from '../../../product/product-words.ts'
import type { FilmCopy } from './film-copy.ts'
import type { FilmLayout } from './film-layout.ts'

/**
 * The same brown as the text colour in `STYLE`, which applies when the Pipeline has no colours.
 */
const INK = '#2a1d14'

/** How long a pill stays: long enough to be read, and too short. */
export const PILL_HOLD = { good: 'const PILL_HOLD = 2.5', faulty: 'const PILL_HOLD = 0.9' }

/**
 * The arrow's tip is near the top left corner of its box, so moving the element to a point puts
 * the tip there, and `transform-origin: 0 0` keeps it there while the press shrinks it.
 */
const CURSOR = `<svg viewBox="0 0 28 36"><path d="M2 2v27l7-6 5 11 5-2-5-11h10z" fill="#2a1d14" stroke="#fff" stroke-width="2" stroke-linejoin="round"/></svg>`

/**
 * Two margins undo what surrounds a box. `.lit` has 6px of padding and a 4px border, so -10px
 * leaves its content exactly on the pressed element. `.ring` is 88px wide with its borders, so
 * -44px centres it on the point that it is moved to.
 */
const STYLE = `
body { margin: 0 }
#film { position: relative; width: 1920px; height: 1080px; overflow: hidden; color: #2a1d14; font-family: Loaf, sans-serif }
#ground, .centre { position: absolute; inset: 0 }
#ground { overflow: hidden; background: #fdf6ec }
.glow { position: absolute; width: 1500px; height: 1500px }
#glow-1 { left: -620px; top: -760px; background: radial-gradient(closest-side, #ffcfa6, #ffcfa600) }
#glow-2 { left: 1080px; top: 300px; background: radial-gradient(closest-side, #f9df9a, #f9df9a00) }
.centre { display: flex; flex-direction: column; align-items: center; justify-content: center; gap: 36px }
#meet { font-size: 112px; font-weight: 700; letter-spacing: -0.02em }
.logo { display: flex; align-items: center; gap: 44px; font-size: 168px; font-weight: 700; letter-spacing: -0.03em }
.logo svg { width: 190px }
#slogan { font-size: 60px; font-weight: 500 }
#address { margin-top: 24px; padding: 20px 48px; border-radius: 60px; background: #2a1d14; color: #fff4e4; font-size: 42px; font-weight: 500 }
.foot { position: absolute; left: 0; right: 0; bottom: 112px; display: flex; justify-content: center }
.pill { padding: 24px 52px; border-radius: 60px; background: #d9531e; color: #fff; font-size: 44px; font-weight: 600; box-shadow: 0 18px 50px #2a1d1455 }
.cursor, .ring, .lit { position: absolute; left: 0; top: 0 }
.cursor { width: 34px; transform-origin: 0 0 }
.ring { width: 80px; height: 80px; margin: -44px; border: 4px solid #2a1d14; border-radius: 50% }
.lit { margin: -10px; padding: 6px; border: 4px solid #f2a33c; border-radius: 22px }`

/**
 * Reads `STORY` and `PILL_HOLD`, so both must be declared before it. `leave` ends at the given
 * time, not starts. A pill that lands at 10 with a hold of 2.5 begins to fade at 12.5 and is gone
 * at 12.75, or at the feature's end if that is sooner. For a click at 5 the cursor travels from
 * 3.95 to 4.75, with different easing across and down, which bends its path. After typing it drops
 * below the field, clear of the text. The timeline's key, `main`, has to equal the page's
 * `data-composition-id`.
 */
const SCRIPT = `
const tl = gsap.timeline({ paused: true })
const arrive = (what, at, from = { y: 36 }) =>
  tl.fromTo(what, { autoAlpha: 0, ...from }, { autoAlpha: 1, y: 0, scale: 1, duration: 0.4, ease: 'power3.out' }, at)
const leave = (what, at) => tl.to(what, { autoAlpha: 0, duration: 0.25, ease: 'power2.in' }, at - 0.25)

tl.to('#glow-1', { x: 520, y: 160, duration: STORY.seconds, ease: 'none' }, 0)
tl.to('#glow-2', { x: -480, y: -120, duration: STORY.seconds, ease: 'none' }, 0)

const [meet, met] = STORY.meet
const logoAt = meet + ((met - meet) * 3) / 8
arrive('#meet', meet)
leave('#meet', logoAt)
arrive('#logo', logoAt, { scale: 0.8 })
leave('#logo', met)

for (const { id, lands, end, clicks } of STORY.features) {
  arrive('#pill-' + id, lands - 0.1)
  leave('#pill-' + id, Math.min(end, lands + PILL_HOLD + 0.25))
  if (clicks.length === 0) continue
  const cursor = '.cursor-' + id
  gsap.set(cursor, { x: 1100, y: 760 })
  for (const { shot, kind, at, box } of clicks) {
    const tip = { x: box.x + box.width / 2, y: box.y + box.height * 0.6 }
    tl.to(cursor, { x: tip.x, duration: 0.8, ease: 'power2.inOut' }, at - 1.05)
    tl.to(cursor, { y: tip.y, duration: 0.8, ease: 'power1.inOut' }, at - 1.05)
    tl.to(cursor, { scale: 0.88, duration: 0.1, yoyo: true, repeat: 1 }, at)
    gsap.set('#ring-' + shot, { ...tip, autoAlpha: 0, scale: 0.2 })
    tl.set('#ring-' + shot, { autoAlpha: 0.7 }, at)
    tl.to('#ring-' + shot, { autoAlpha: 0, scale: 1, duration: 0.3 }, at)
    arrive('#lit-' + shot, at - 0.45, {})
    if (kind === 'type') tl.to(cursor, { y: box.y + box.height + 14, duration: 0.4, ease: 'power2.inOut' }, at + 0.3)
  }
  tl.to(cursor, { autoAlpha: 0, duration: 0.2 }, clicks.at(-1).at + 0.4)
}

arrive('#end-logo', STORY.lockup, { scale: 0.8 })
arrive('#slogan', STORY.lockup + 0.5)
arrive('#address', STORY.lockup + 1)
window.__timelines = window.__timelines || {}
window.__timelines.main = tl`

type FilmPage = {
  readonly brief: LaunchFilmBrief
  readonly colours: readonly string[]
  readonly copy: FilmCopy
  readonly story: FilmLayout['story']
  /** The plan's two scripts. */
  readonly scripts: string
  /**
   * A line of script from `PILL_HOLD`, put into the page as it is.
   */
  readonly pillHold: string
}

/** What the typed lines are set in. */
export function filmLook(colours: readonly string[]) {
  return { font: 'Loaf, sans-serif', color: inkOn(colours), size: 112 }
}

/** The first of the Pipeline's colours is the ground's; the words have the next that can be read on it. */
function inkOn([ground = '#fdf6ec', ...others]: readonly string[]): string {
  // Tries the other colours in their order, then the brown. White is the last resort, for a ground
  // on which none of them can be read, such as a dark one with no second colour. Without any
  // colours the ground counts as cream.
  return [...others, INK].find(ink => contrastRatio(ink, ground) >= TEXT_CONTRAST) ?? '#ffffff'
}

/** All that the film's runtime does not draw: the ground, the logo, the cursor, the pills and the lockup. */
export function filmHtml({ brief, colours, copy, story, scripts, pillHold }: FilmPage): string {
  const ink = inkOn(colours)
  // Stands after `STYLE` so that it wins over the default ground and text. The glows fade from a
  // third of the ink's strength (`55`) to nothing (`00`); these digits are appended, so the
  // colours have to be written as `#rrggbb`.
  const ownColours = colours[0]
    ? `#film { color: ${ink} } #ground { background: ${colours[0]} } #ground .glow { background: radial-gradient(closest-side, ${ink}55, ${ink}00) }`
    : ''
  // Drawn twice, in the opening and in the lockup, so the id is passed in to keep the two apart.
  const logo = (id: string) =>
    `<div id="${id}" class="logo" data-film="logo">${PRODUCT_MARK}${brief.product}</div>`
  // `place` ties a feature of the story to its copy. If the copy has fewer features, the pill
  // falls back to the slogan.
  const features = story.features.map(({ id, clicks }, place) => {
    // Repeated in each of the feature's shots. The copies share a class, so the script moves them
    // as one and the cursor stands at the same point when one shot hands over to the next.
    const cursor = `<div class="cursor cursor-${id}" data-handoff="cursor-${id}">${CURSOR}</div>`
    const presses = clicks.map(
      ({ shot, lit }) =>
        `<div data-shot="${shot}"><div id="lit-${shot}" class="lit" style="${placed(lit)}"></div><div id="ring-${shot}" class="ring"></div>${cursor}</div>`,
    )
    // The feature's own shot gets a last copy of the cursor, but only if something was clicked;
    // the script likewise skips the cursor when there are no clicks.
    return `${presses.join('\n')}${clicks.length > 0 ? `<div data-shot="${id}">${cursor}</div>` : ''}
<div class="foot"><div id="pill-${id}" class="pill" data-film="pill" dir="auto">${copy.features[place]?.pill ?? brief.slogan}</div></div>`
  })
  return `<!doctype html>
<html><head><meta charset="utf-8">
<script src="https://cdn.jsdelivr.net/npm/gsap@3.15.1/dist/gsap.min.js"></script>
<style>${embeddedFont()}${STYLE}${ownColours}</style></head>
<body><div id="film" data-composition-id="main" data-start="0" data-width="1920" data-height="1080" data-duration="${story.seconds}">
<div id="ground" data-backdrop><div id="glow-1" class="glow"></div><div id="glow-2" class="glow"></div></div>
<div class="centre"><div id="meet" data-film="text">${copy.meet}</div></div>
<div class="centre">${logo('logo')}</div>
${features.join('\n')}
<div class="centre">${logo('end-logo')}<div id="slogan" data-film="text" dir="auto">${brief.slogan}</div><div id="address" data-film="text">${brief.url}</div></div>
</div>
<script>${scripts}
${pillHold}
${SCRIPT}</script></body></html>`
}

/**
 * Uses the box as it is, in the pixels of the 1920 by 1080 film.
 */
function placed({ x, y, width, height }: CaptureBox): string {
  return `left: ${x}px; top: ${y}px; width: ${width}px; height: ${height}px`
}
