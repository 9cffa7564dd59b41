/*
 * Drives the kit's sample pages in a real browser and checks what a person at the keyboard, the
 * pointer or a screen reader would meet. One set of pages is started before the tests and stopped
 * after them, and each test opens a page of its own, choosing the sample, language or theme by the
 * query it passes. The samples write what happened into an `output` element, so many tests compare
 * that log, whose order shows which callback ran first. Others ask which element has the focus,
 * measure boxes, or count texts in the accessibility tree. Where a time limit matters, the page's
 * clock is stopped first and moved on by hand.
 */
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { PAGE_COLOURS } from '@vellora/records/people/page-settings.ts'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type KitPages, openKitPages } from '../../../../../script/kit-page.ts'
import { DISMISS_AFTER_MS } from './layers/dismiss-timer.ts'

let pages: KitPages

beforeAll(async () => {
  pages = await openKitPages()
})
afterAll(() => pages.stop())

const logOf = (page: Page) => page.locator('output').innerText()
/**
 * Gives null while the focused element is no day. A test that has just opened the picker therefore
 * polls this until the focus has arrived.
 */
const focused = (page: Page) => page.evaluate(() => document.activeElement?.getAttribute('data-day'))

/** Only the test moves it on, however slow the machine is. */
async function stopClock(page: Page) {
  // The clock has to be installed before it can be paused, and it can only be paused at a later
  // time than it shows. Hence it starts at 0 and jumps an hour ahead. From then on timers,
  // animation frames and `performance.now()` stand still until a test calls `runFor` or
  // `fastForward`.
  await page.clock.install({ time: 0 })
  await page.clock.pauseAt(HOUR_MS)
}

// The arrows change sides with the language, but the expected days are the same in both rows:
// `onward` means a later day wherever it points.
test.each([
  ['left to right', 'en', 'ArrowRight', 'ArrowLeft'],
  ['right to left', 'he', 'ArrowLeft', 'ArrowRight'],
])('a day is picked by keyboard, %s', async (_, language, onward, back) => {
  const page = await pages.open(`behaviour&lang=${language}`)
  const field = page.locator('.vl-date-field').first()
  await field.focus()
  await page.keyboard.press('ArrowDown')
  await expect.poll(() => focused(page)).toBe('2026-03-12')

  // No key goes before the earliest day.
  for (const key of [back, back, back]) await page.keyboard.press(key)
  // Two steps lead from the 12th to the 10th, and the third must change nothing.
  expect(await focused(page)).toBe('2026-03-10')
  await page.keyboard.press(onward)
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('PageDown')
  // Onward gives 11 March, down adds a week and gives 18 March, and PageDown keeps the day of the
  // month and gives 18 April.
  expect(await focused(page)).toBe('2026-04-18')

  // The focus goes round inside the picker; a step button that turns itself off hands it on.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  // Tab went from the days round to the button for the month before. Enter on it leads back to
  // March, which holds the earliest day, so the button is disabled and would lose the focus. The
  // 18th takes it instead, and the next Enter can pick that day.
  await expect.poll(() => focused(page)).toBe('2026-03-18')
  await page.keyboard.press('Enter')
  expect(await logOf(page)).toBe('2026-03-18')
  expect(await field.evaluate(element => element === document.activeElement)).toBe(true)
})

test('popovers stand inside the window, whatever its size', async () => {
  const page = await pages.open('theme=light', { viewport: { width: 700, height: 560 } })
  for (const [place, width] of [
    [0, 700],
    [0, 420],
  ] as const) {
    // The size is set before the picker opens, so its place is worked out for this window and not
    // corrected afterwards.
    await page.setViewportSize({ width, height: 560 })
    await page.locator('.vl-date-field').nth(place).click()
    const box = await page.locator('.vl-date-pop').boundingBox()
    if (!box) throw new Error('The picker is not there.')
    expect(box.x).toBeGreaterThanOrEqual(0)
    expect(box.y).toBeGreaterThanOrEqual(0)
    expect(box.x + box.width).toBeLessThanOrEqual(width)
    expect(box.y + box.height).toBeLessThanOrEqual(560)
    await page.keyboard.press('Escape')
    // A picker that is still on its way out would be a second match for the same locator in the
    // next round.
    await page.locator('.vl-date-pop').waitFor({ state: 'detached' })
  }
})

test('Escape closes only what opened last, and the focus goes back step by step', async () => {
  const page = await pages.open('behaviour')
  const dialog = page.getByRole('dialog', { name: 'A dialog' })
  await page.getByRole('button', { name: 'Open dialog' }).click()
  const more = dialog.getByRole('button', { name: 'More' })
  await more.click()
  await page.keyboard.press('Escape')
  await page.getByRole('menu').waitFor({ state: 'detached' })
  expect(await dialog.isVisible()).toBe(true)
  // The button inside the dialog has the focus again, not the one that opened the dialog: each
  // layer gives it back to what was focused before that layer came.
  expect(await more.evaluate(element => element === document.activeElement)).toBe(true)

  await dialog.locator('.vl-date-field').click()
  // Going to the months inside the picker adds no layer of its own. The single Escape that follows
  // takes the whole picker away, and the dialog stays.
  await page.locator('.vl-date-month').click()
  await page.keyboard.press('Escape')
  await page.locator('.vl-date-pop').waitFor({ state: 'detached' })
  expect(await dialog.isVisible()).toBe(true)

  await page.keyboard.press('Escape')
  await dialog.waitFor({ state: 'detached' })
  // Each callback is logged once. A dialog that had closed along with the menu or the picker would
  // have shown up earlier, and in another order.
  expect(await logOf(page)).toBe('menu closed, dialog left')
  const opener = page.getByRole('button', { name: 'Open dialog' })
  expect(await opener.evaluate(element => element === document.activeElement)).toBe(true)
})

test('a dialog opened again while it leaves stays', async () => {
  const page = await pages.open('behaviour')
  await page.getByRole('button', { name: 'Open dialog' }).click()
  // Both presses are made inside the page, one frame apart, so the second surely falls into the
  // time in which the dialog leaves. Separate calls from the test could come too late for that.
  await page.evaluate(async () => {
    const press = (name: string) =>
      [...document.querySelectorAll('button')].find(button => button.textContent === name)?.click()
    press('Close dialog')
    await new Promise(requestAnimationFrame)
    press('Open dialog')
  })
  // Nothing can be waited for here, since the test is that nothing happens. The pause gives a
  // leave that was not called off time to finish, which would remove the dialog and log "dialog
  // left".
  await page.waitForTimeout(300)
  expect(await page.getByRole('dialog', { name: 'A dialog' }).isVisible()).toBe(true)
  expect(await logOf(page)).toBe('')
})

test('an arrow key only reaches a choice that is saved at once, and Space makes it', async () => {
  const page = await pages.open('behaviour')
  await page.getByRole('radio', { name: 'Violet' }).focus()
  await page.keyboard.press('ArrowRight')
  // The arrow has moved the focus but chosen nothing. Were reaching a colour enough, each one
  // passed on the way would be saved.
  expect(await logOf(page)).toBe('')
  await page.keyboard.press('Space')
  expect(await logOf(page)).toBe(PAGE_COLOURS[1]?.colour)
})

test('a menu closes before its item runs, and stays for a disabled one', async () => {
  const page = await pages.open('behaviour')
  await page.getByRole('button', { name: 'More' }).click()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  // The disabled item can be reached with the arrows, so Enter does arrive at it. It must neither
  // run anything nor close the menu.
  expect(await page.getByRole('menu').isVisible()).toBe(true)
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('Enter')
  // The order matters: an item may open a dialog or move the focus, and that must not be undone by
  // a menu that closes afterwards.
  expect(await logOf(page)).toBe('menu closed, deleted')
})

test('a press counts though its button is drawn anew meanwhile', async () => {
  const page = await pages.open('behaviour')
  const face = page.getByRole('button', { name: 'More' }).locator('svg')
  await face.hover()
  // The press is made in two halves because the icon has to be replaced between them, as a redraw
  // would do. The node that was pressed is then gone when the button is released over its copy.
  await page.mouse.down()
  await face.evaluate(element => element.replaceWith(element.cloneNode(true)))
  await page.mouse.up()
  await page.getByRole('menu').waitFor()
})

test('an impatient second press does not land on the button that took the place of the first', async () => {
  const page = await pages.open('behaviour', {})
  await stopClock(page)
  // The first click sends and puts "Undo" in the place of "Send", so the second click lands on
  // "Undo". No time passes on the stopped clock, so the Enter below also comes too early, and the
  // log still reads "sent".
  await page.getByRole('button', { name: 'Send' }).dblclick()
  const undo = page.getByRole('button', { name: 'Undo' })
  await undo.press('Enter')
  expect(await logOf(page)).toBe('sent')
  await page.clock.runFor(1000)
  await undo.click()
  expect(await logOf(page)).toBe('sent, undone')
})

test('a toast goes by itself, but not while the pointer or the focus is on it or the window stands still', async () => {
  const page = await pages.open('behaviour', {})
  await stopClock(page)
  const toast = page.locator('.vl-toast')
  const dismiss = toast.getByRole('button')
  // The key is used rather than a click so that the pointer stays where the test last put it. Its
  // place decides whether the toast may go.
  const show = () => page.getByRole('button', { name: 'Show toast' }).press('Enter')
  await show()
  // A jump fires each due timer at most once, like a machine that wakes from sleep. Twice the
  // toast's time has passed on the clock, yet the toast was not on view for it and has to stay.
  await page.clock.fastForward(DISMISS_AFTER_MS * 2)
  expect(await logOf(page)).toBe('')
  // Unlike the jump, `runFor` fires everything that falls due on the way, so this half does count.
  // Then the pointer alone, and after it the focus alone, must hold the toast for twice its full
  // time.
  await page.clock.runFor(DISMISS_AFTER_MS / 2)
  const box = await dismiss.boundingBox()
  await page.mouse.move((box?.x ?? 0) + 10, (box?.y ?? 0) + 10)
  await page.clock.runFor(DISMISS_AFTER_MS * 2)
  expect(await logOf(page)).toBe('')
  await dismiss.focus()
  await page.mouse.move(0, 0)
  await page.clock.runFor(DISMISS_AFTER_MS * 2)
  expect(await logOf(page)).toBe('')

  // A pointer that only rests where the next one comes up does not keep it.
  await page.mouse.move((box?.x ?? 0) + 10, (box?.y ?? 0) + 10)
  await page.keyboard.press('Enter')
  await toast.waitFor({ state: 'detached' })
  await show()
  // The pointer has not moved since the first toast went, so it lies on the new one without having
  // been brought there. The full time and a little more must end it.
  await page.clock.runFor(DISMISS_AFTER_MS + 100)
  expect(await logOf(page)).toBe('toast gone, toast gone')
})

test('a status that comes with its words in it is said by a region that was there before', async () => {
  const page = await pages.open('behaviour', {})
  const tree = await page.context().newCDPSession(page)
  const said = async () => {
    const { nodes } = await tree.send('Accessibility.getFullAXTree')
    // Only text nodes are counted. Elements that take their name from the same words would
    // otherwise be counted as well.
    return nodes.filter(({ role, name }) => role?.value === 'StaticText' && name?.value === 'Saved').length
  }
  await page.getByRole('button', { name: 'Show toast' }).press('Enter')
  // Once in the toast, which is no status any more, and once in the region.
  await page.locator('.vl-toast[data-status]').waitFor()
  expect(await said()).toBe(2)
})

test('what the focus reads out is not said again', async () => {
  const page = await pages.open('behaviour', {})
  const tree = await page.context().newCDPSession(page)
  // The number is how often the words stand in the tree. It is 1 where the focus reads them
  // anyway, because the status itself is focused or names the focused dialog. It is 2 where the
  // focus is on something else, so that the words are also copied into the region that speaks.
  for (const [html, times] of [
    ['<p role="status" tabindex="-1">Sent</p>', 1],
    [
      '<div role="dialog" tabindex="-1" aria-labelledby="name"><h2 id="name"><b role="status">Sent</b></h2></div>',
      1,
    ],
    ['<button>Send</button><p role="status">Sent</p>', 2],
  ] as const) {
    await page.evaluate(content => {
      const place = document.createElement('div')
      place.innerHTML = content
      // The regions that speak are kept while all else in the body is replaced. Without them there
      // would be no region left that was there before the words.
      document.body.replaceChildren(...document.querySelectorAll('body > .vl-unseen'), place)
      place.querySelector<HTMLElement>('[tabindex], button')?.focus()
    }, html)
    // The markup above has no `data-status`, so its appearance tells that the status has been
    // dealt with and the count is final.
    await page.locator('[data-status]').waitFor()
    const { nodes } = await tree.send('Accessibility.getFullAXTree')
    const texts = nodes.filter(({ role, name }) => role?.value === 'StaticText' && name?.value === 'Sent')
    expect(texts, html).toHaveLength(times)
  }
})

test('a screen that is opened again says only what has changed since', async () => {
  const page = await pages.open('behaviour', {})
  const tree = await page.context().newCDPSession(page)
  for (const [words, times] of [
    ['Making', 2],
    ['Making', 2],
    ['Made', 2],
  ] as const) {
    await page.evaluate(text => {
      const place = document.createElement('div')
      // Each round draws a new element, as a screen does that is opened again. Only the name
      // "pipeline" ties it to the one before, so that the same words can be recognised as already
      // said.
      place.innerHTML = `<p role="status" data-status="pipeline">${text}</p>`
      document.body.replaceChildren(...document.querySelectorAll('body > .vl-unseen'), place)
    }, words)
    // Here the attribute is present from the start, so the sign to wait for is that the role has
    // been taken away.
    await page.locator('p[data-status]:not([role])').waitFor()
    const { nodes } = await tree.send('Accessibility.getFullAXTree')
    const texts = nodes.filter(({ role, name }) => role?.value === 'StaticText' && name?.value === words)
    expect(texts).toHaveLength(times)
  }
})

test('a log says by itself what changes in it, unless it is busy', async () => {
  const page = await pages.open('behaviour', {})
  const tree = await page.context().newCDPSession(page)
  await page.evaluate(() => {
    // A log is a live region by its role, so words added to it are read without help, and a copy
    // would say them twice. A busy one may hold them back, which is why its status is expected
    // twice in the tree: in the log and in the region.
    for (const busy of ['true', 'false']) {
      const log = document.createElement('div')
      log.role = 'log'
      log.ariaBusy = busy
      log.innerHTML = `<p role="status">Busy: ${busy}</p>`
      document.body.append(log)
    }
  })
  await page.locator('[aria-busy="false"] [data-status]').waitFor()
  const { nodes } = await tree.send('Accessibility.getFullAXTree')
  const texts = nodes.filter(({ role }) => role?.value === 'StaticText').map(({ name }) => name?.value)
  expect(texts.filter(text => text === 'Busy: true')).toHaveLength(2)
  expect(texts.filter(text => text === 'Busy: false')).toHaveLength(1)
})

test("what is chosen or on stands on another ground, also in a person's own few colours", async () => {
  const page = await pages.open('theme=light', { forcedColors: 'active' })
  // With forced colours the browser puts the person's palette in place of the page's own colours,
  // and a difference in shade alone is lost. Exactly two grounds must remain for each kind of
  // control, one for on and one for off; a selector that finds nothing fails too.
  const grounds = (selector: string) =>
    page
      .locator(selector)
      .evaluateAll(all => [...new Set(all.map(one => getComputedStyle(one).backgroundColor))])
  for (const control of ['[role=switch]', '[role=tab]', '.vl-segmented > button', '.vl-toggle-chip'])
    expect(await grounds(control), control).toHaveLength(2)
})

test('a press outside counts, but not on what is kept, nor while a modal dialog is open', async () => {
  const page = await pages.open('behaviour')
  const panel = page.locator('[data-sample="panel"]')
  await page.getByRole('button', { name: 'Open panel' }).click()
  // No modal dialog is there yet when this press is made, so it is not the dialog that saves the
  // panel from it.
  await page.getByRole('button', { name: 'Open dialog' }).click()
  await page.getByRole('dialog', { name: 'A dialog' }).click({ position: { x: 5, y: 5 } })
  await page.getByRole('button', { name: 'Close dialog' }).click()
  // As long as a modal dialog is in the document, no press counts as outside. The press on the
  // heading has to wait until it has gone.
  await page.getByRole('dialog', { name: 'A dialog' }).waitFor({ state: 'detached' })
  expect(await panel.isVisible()).toBe(true)
  await page.getByRole('heading', { name: 'Moves' }).click()
  expect(await panel.isVisible()).toBe(false)
})

test('items slide to their places, one that went fades as a copy, and a new list just shows', async () => {
  const page = await pages.open('behaviour')
  const marks = (name: string) =>
    page.evaluate(async pressed => {
      const button = [...document.querySelectorAll('button')].find(each => each.textContent === pressed)
      button?.click()
      await new Promise(requestAnimationFrame)
      const marked = (mark: string) => document.querySelectorAll(`.vl-slides [data-${mark}]`).length
      return [marked('sliding'), marked('slide-gone'), marked('slide-in')]
    }, name)
  // Nothing slides from where nobody has seen it yet.
  await page.evaluate(() => new Promise(requestAnimationFrame))
  expect(await marks('Turn items')).toEqual([3, 0, 0])
  expect(await marks('Drop item')).toEqual([2, 1, 0])
  // Marks left from the dropped item would be counted with those of the new list, which must have
  // none.
  await expect.poll(() => page.locator('[data-sliding], [data-slide-gone]').count()).toBe(0)
  expect(await marks('New items')).toEqual([0, 0, 0])
})

test('a button that moved under the pointer takes no press at first, but the keyboard reaches it', async () => {
  const page = await pages.open('behaviour', { reducedMotion: 'reduce' })
  await stopClock(page)
  // The stopped clock holds animation frames too, so the page gets a moment to finish what it does
  // after its first drawing.
  await page.clock.runFor(100)
  const item = (name: string) => page.getByRole('button', { name, exact: true })
  await item('one').click()
  await page.clock.runFor(1000)
  await page.getByRole('button', { name: 'Turn items' }).press('Enter')
  // The pointer still rests where "one" was pressed, and another item has come to lie under it.
  // `click()` would first move the pointer to its target, so the bare button is pressed instead.
  await page.mouse.down()
  await page.mouse.up()
  expect(await logOf(page)).toBe('one')
  // No time has passed since the items turned, yet Enter counts at once: whoever uses the keyboard
  // has the focus to show what will be pressed.
  await item('two').press('Enter')
  await page.clock.runFor(1000)
  await item('three').click()
  expect(await logOf(page)).toBe('one, two, three')
})

test('the keyboard goes on at the next item, also from the one whose button stood out', async () => {
  const page = await pages.open('behaviour')
  // The name has to match exactly, since "Yes, approve it" contains the same word and names are
  // otherwise compared by part and without regard to case.
  await page.getByRole('button', { name: 'Approve', exact: true }).first().press('Enter')
  await page.getByRole('button', { name: 'Yes, approve it' }).press('Enter')
  // The approved item goes and takes its button along, so the focus passes to the button with the
  // same words in the next item. `nextAlike` compares looks only for buttons without words, so one
  // that stood out still finds its like.
  await page.locator('[data-slide=evening] :focus').waitFor()
})

test.each([
  ['moves', 'no-preference', true],
  ['with reduced motion changes at once', 'reduce', false],
] as const)('a block %s to its new size', async (_, reducedMotion, moves) => {
  const page = await pages.open('behaviour', { reducedMotion })
  for (const sample of ['morph', 'height']) {
    const block = page.locator(`[data-sample="${sample}"]`)
    // The heights are taken before the press, one frame after it, and when all animations have
    // ended. A block that moves has not arrived at the second reading; with reduced motion the
    // second and third are equal.
    const [before, next, after] = await block.evaluate(async (element: HTMLElement) => {
      const heights = [element.offsetHeight]
      element.querySelector('button')?.click()
      await new Promise(requestAnimationFrame)
      heights.push(element.offsetHeight)
      await Promise.all(element.getAnimations({ subtree: true }).map(animation => animation.finished))
      return [...heights, element.offsetHeight]
    })
    // Without this, a block that never changed its size would pass as one that changed at once.
    expect(after, sample).not.toBe(before)
    expect(next === after, sample).toBe(!moves)
    expect(await page.locator('[data-morph-ghost]').count()).toBe(0)
  }
})

test('the main process hears that the person is asked, then what they chose', async () => {
  const page = await pages.open('behaviour')
  const close = () => page.getByRole('button', { name: 'Close window' }).click()
  await close()
  await expect.poll(() => logOf(page)).toBe('nothing')

  await page.getByRole('textbox', { name: 'Goal' }).fill('Two Reels a week')
  await close()
  const dialog = page.getByRole('dialog', { name: 'Save your changes?' })
  await dialog.waitFor()
  expect(await dialog.innerText()).toContain('Not saved yet: the goal.')
  const focusedWords = () => page.evaluate(() => document.activeElement?.textContent)
  expect(await focusedWords()).toBe('Keep editing')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Tab')
  // From "Keep editing", Tab leads to "Save goal" and then to "Discard".
  expect(await focusedWords()).toBe('Discard')
  await page.keyboard.press('Shift+Tab')
  expect(await focusedWords()).toBe('Save goal')
  await page.keyboard.press('Escape')
  // Escape counts as the choice to stay. The goal remains unsaved, so the next attempt to close
  // asks again.
  await expect.poll(() => logOf(page)).toBe('nothing, asking, stay')

  await close()
  await dialog.getByRole('button', { name: 'Save goal' }).click()
  await expect.poll(() => logOf(page)).toBe('nothing, asking, stay, asking, leave')
})

test('a sheet, its dialog and a popover in that close one by one, each giving the focus back', async () => {
  const page = await pages.open('theme=light')
  // The pattern for the opener begins with `^`, because "Save Cadence" would match the bare word
  // as well.
  const hasFocus = (name: string | RegExp) =>
    expect.poll(() => page.getByRole('button', { name }).and(page.locator(':focus')).count()).toBe(1)
  const sheet = page.getByRole('dialog', { name: 'Cadence' })
  const dialog = page.getByRole('dialog', { name: 'Rename Daily Bake?' })
  const popover = page.getByRole('dialog', { name: 'Channels' })
  await page.getByRole('button', { name: /^Cadence/ }).click()
  // The bar comes from outside the sheet, and Tab goes round through it.
  await sheet.getByRole('button', { name: 'Save Cadence' }).press('Tab')
  await sheet.getByRole('button', { name: 'Close' }).and(page.locator(':focus')).waitFor()

  await sheet.getByRole('button', { name: 'Rename' }).click()
  await dialog.getByRole('button', { name: 'Channels' }).click()
  await popover.getByLabel('Instagram').uncheck()
  await page.keyboard.press('Escape')
  await hasFocus('Channels')
  // Enter works straight after Escape. `useFocusBack` holds Enter back only if Enter was also the
  // last key before the layer went.
  await page.keyboard.press('Enter')
  await dialog.getByRole('heading').click()
  await popover.waitFor({ state: 'detached' })

  await dialog.getByLabel('New name').press('Enter')
  await dialog.waitFor({ state: 'detached' })
  await hasFocus('Rename')
  await page.keyboard.press('Escape')
  await sheet.waitFor({ state: 'detached' })
  await hasFocus(/^Cadence/)
})

// In English the left arrow goes back, and from the first segment that leads round to the last,
// "Day". In Hebrew it goes onward to the second, "Month".
test.each([
  ['en', 'Day'],
  ['he', 'Month'],
])(
  'in %s the left arrow goes from the first segment to %s, and Enter chooses it',
  async (language, reached) => {
    const page = await pages.open(`lang=${language}`)
    await page.getByRole('radio', { name: 'Week' }).press('ArrowLeft')
    const radio = (checked: boolean) => page.getByRole('radio', { name: reached, checked })
    // The segment is focused but not yet checked, which shows that the arrow alone chose nothing.
    await radio(false).and(page.locator(':focus')).press('Enter')
    await radio(true).waitFor()
  },
)

test("a Story whose cover cannot be read shows its Page's mark, without its ring", async () => {
  const page = await pages.open('theme=light')
  // Each preview becomes a few words: its kind, its Story state if it has one, and "mark" if it
  // shows the plate. In "plain mark" the middle word is missing, which is the ring that must not
  // be there. The list is polled because a picture fails only after it was tried.
  const shown = () =>
    page
      .locator('.kit-posts .pv')
      .evaluateAll(all =>
        all.map(each =>
          [each.dataset.thumb, each.dataset.story, each.querySelector('.pv-plate') && 'mark']
            .filter(Boolean)
            .join(' '),
        ),
      )
  await expect
    .poll(shown)
    .toEqual(['cover', 'cover live', 'pictures', 'plain mark', 'not_made mark', 'making mark'])
})
