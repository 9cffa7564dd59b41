import type { LAUNCH_FILM_PARTS } from '@vellora/records/launch-film/film-data.ts'
import type {
  LaunchFilmSchedule,
  ScheduledShot,
  TypedInput,
} from '@vellora/records/launch-film/film-schedule.ts'
import type { PageTools } from './page-tools.ts'

/** Builds the film's screens with the inputs that are typed in them, and gives what draws them. */
export function drawScreens(
  { shots, inputs, hide }: LaunchFilmSchedule,
  stage: HTMLElement,
  tools: PageTools,
  parts: typeof LAUNCH_FILM_PARTS,
) {
  const screens = shots.map(buildScreen)
  const typed = inputs.flatMap(input => {
    const host = screens[input.shot]
    return host ? [buildInput(input, host.page)] : []
  })

  return {
    draw(frame: number) {
      carryPageParts()
      for (const screen of screens) drawScreen(screen, frame)
      for (const input of typed) drawInput(input, frame)
    },
  }

  function buildScreen(shot: ScheduledShot, place: number) {
    const box = tools.add(stage, 'div', 'vf-shot', {
      'data-part': parts.screens,
      'data-item': String(shot.n),
    })
    box.style.zIndex = String(place + 1)
    const page = tools.add(box, 'div', shot.card ? 'vf-page vf-card' : 'vf-page')
    const [width, height] = shot.page
    Object.assign(page.style, { width: `${width}px`, height: `${height}px` })
    tools.add(page, 'img', 'vf-screen', { alt: '', src: shot.src })
    return { shot, box, page }
  }

  function buildInput(input: TypedInput, page: HTMLElement) {
    const { line, box, size, color, bg, font = '' } = input
    const marks = { 'data-part': parts.typed, 'data-item': String(line.n) }
    const [left, top, width, height] = box
    const place = { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` }
    const cover = tools.add(page, 'div', 'vf-cover', marks)
    Object.assign(cover.style, place, { background: bg })
    const field = tools.add(page, 'div', 'vf-input', {
      ...marks,
      'data-scrolls': '',
      dir: line.dir,
    })
    Object.assign(field.style, place, {
      lineHeight: `${height}px`,
      fontSize: `${size}px`,
      color,
      fontFamily: font,
    })
    const text = tools.add(field, 'span', 'vf-text')
    const caret = tools.add(field, 'span', 'vf-icaret')
    caret.style.background = color
    return { input, cover, field, text, caret }
  }

  /** What the page animates inside a screen goes with that screen, also when the page adds it later. */
  function carryPageParts() {
    for (const part of stage.ownerDocument.querySelectorAll<HTMLElement>('[data-shot]')) {
      const page = screens.find(({ shot }) => shot.id === part.dataset.shot)?.page
      if (page && !page.contains(part)) page.append(part)
    }
  }

  function drawScreen({ shot, box, page }: (typeof screens)[number], frame: number) {
    const isShown = frame >= shot.from && frame < shot.end && !tools.isIn(hide, frame)
    box.style.display = isShown ? 'block' : 'none'
    if (!isShown) return
    const [x, y, scale] = shot.cam[frame - shot.from] ?? shot.cam.at(-1) ?? [0, 0, 1]
    page.style.transform = `translate(${x}px, ${y}px) scale(${scale})`
    const isWiping = shot.wipe !== undefined && frame < shot.wipe[1]
    box.style.clipPath = isWiping ? `inset(0 0 0 ${hiddenShare(shot.wipe, frame)}%)` : 'none'
  }

  function hiddenShare(wipe: NonNullable<ScheduledShot['wipe']>, frame: number): string {
    const share = tools.progress(wipe, frame)
    return ((1 - share * share * (3 - 2 * share)) * 100).toFixed(2)
  }

  function drawInput({ input, cover, field, text, caret }: (typeof typed)[number], frame: number) {
    const { line, box } = input
    const isShown = frame >= line.from && frame < line.to
    cover.style.display = tools.isIn([input.cover], frame) ? 'block' : 'none'
    field.style.display = isShown ? 'block' : 'none'
    // Also while it is hidden: letters left from a later frame would be measured as typed.
    text.textContent = tools.typed(line, frame)
    if (!isShown) return
    caret.style.opacity = tools.isIn(input.caret, frame) ? '1' : '0'
    text.style.marginInlineStart = '0'
    const excess = field.dir === 'rtl' ? -caret.offsetLeft : caret.offsetLeft + caret.offsetWidth - box[2]
    if (excess > 0) text.style.marginInlineStart = `${-excess}px`
  }
}
