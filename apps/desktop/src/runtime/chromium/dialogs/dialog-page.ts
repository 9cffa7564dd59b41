/*
 * Runs inside a dialog's window, drawing either a message with buttons or a file picker, and sends
 * what the person does to the main process through `ask`. The picker keeps the folder on show, its
 * rows and the chosen paths in variables that its inner functions share. Moving to another folder
 * fetches a new `FolderView`, after which `draw` rebuilds the rows and clears the selection. The
 * page never closes itself: an accepted answer makes the main process close the window.
 */
import type {
  DialogAsks,
  DialogView,
  FilesView,
  FolderEntry,
  FolderView,
  MessageView,
} from './dialog-view.ts'

type Child = Node | string
/**
 * The answer that belongs to each question, so that `ask` can type its result by the question's
 * name.
 */
type Asked = { readonly [Name in keyof DialogAsks]: ReturnType<DialogAsks[Name]> }

/** Draws a dialog and handles its input. It is serialised into the page, so it must use nothing outside itself. */
export function runDialog(view: DialogView) {
  /** Outlines from Lucide (https://lucide.dev, ISC licence), in a box of 24 by 24. */
  const outlines = {
    error: ['M12 8v5', 'M12 16.5h.01', 'M2 12a10 10 0 1 0 20 0a10 10 0 1 0 -20 0'],
    info: ['M12 16v-5', 'M12 7.5h.01', 'M2 12a10 10 0 1 0 20 0a10 10 0 1 0 -20 0'],
    question: [
      'M9.09 9a3 3 0 0 1 5.83 1c0 2-3 3-3 3',
      'M12 17h.01',
      'M2 12a10 10 0 1 0 20 0a10 10 0 1 0 -20 0',
    ],
    folder: [
      'M20 20a2 2 0 0 0 2-2V8a2 2 0 0 0-2-2h-7.9a2 2 0 0 1-1.69-.9L9.6 3.9A2 2 0 0 0 7.93 3H4a2 2 0 0 0-2 2v13a2 2 0 0 0 2 2Z',
    ],
    file: ['M15 2H6a2 2 0 0 0-2 2v16a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2V7Z', 'M14 2v4a2 2 0 0 0 2 2h4'],
    up: ['m5 12 7-7 7 7', 'M12 19V5'],
  }

  if (view.kind === 'files') showFiles(view)
  else showMessage(view)
  // Handled on the whole window, so Escape cancels wherever the focus is, unless another handler
  // has already prevented the key's default.
  addEventListener('keydown', event => {
    if (event.key === 'Escape' && !event.defaultPrevented) void ask('cancel')
  })

  // Posts the question's name and arguments as JSON to the page's own origin. The answer's type is
  // assumed, not checked, so both sides must keep to `DialogAsks`.
  async function ask<Name extends keyof DialogAsks>(
    name: Name,
    ...args: Parameters<DialogAsks[Name]>
  ): Promise<Asked[Name]> {
    const answer = await fetch('/ask', { method: 'POST', body: JSON.stringify({ name, args }) })
    return answer.json()
  }

  function make(tag: string, look: string, ...children: readonly Child[]): HTMLElement {
    const element = document.createElement(tag)
    if (look) element.className = look
    element.append(...children)
    return element
  }

  function icon(name: keyof typeof outlines): SVGElement {
    // SVG elements must be made in their own namespace; `createElement` would make unknown HTML
    // elements that draw nothing.
    const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
    svg.setAttribute('viewBox', '0 0 24 24')
    svg.setAttribute('aria-hidden', 'true')
    for (const outline of outlines[name]) {
      const path = document.createElementNS('http://www.w3.org/2000/svg', 'path')
      path.setAttribute('d', outline)
      svg.append(path)
    }
    return svg
  }

  function button(words: string, look: string, press: () => void): HTMLButtonElement {
    const made = document.createElement('button')
    made.type = 'button'
    made.className = look
    made.append(words)
    made.addEventListener('click', press)
    return made
  }

  // `usual` is a position in `buttons`. That button gets the emphasis and the focus, so Enter
  // presses it at once; the main process receives the position, not the label.
  function showMessage({ kind, message, detail, buttons, usual }: MessageView) {
    const sign = make('div', `sign ${kind}`, icon(kind))
    const words = make('div', 'words', make('h1', '', message))
    if (detail) words.append(make('p', '', detail))
    const choices = buttons.map((name, place) =>
      button(name, place === usual ? 'usual' : '', () => void ask('press', place)),
    )
    const box = make('main', 'message', sign, words, make('footer', '', ...choices))
    box.setAttribute('role', 'alertdialog')
    document.body.append(box)
    choices[usual]?.focus()
    // The window's frame counts into its height.
    void ask('fit', box.scrollHeight + outerHeight - innerHeight)
  }

  function showFiles({ choose, button: chooseWords, suggested, kinds, places, start, words }: FilesView) {
    const saves = choose === 'save'
    // Paths rather than positions. `draw` empties it, so a selection never outlives the listing it
    // was made in.
    const chosen = new Set<string>()
    let folder: FolderView = start
    // Runs parallel to `folder.entries`: `rows[3]` shows `entries[3]`. `draw` must replace the
    // rows whenever `folder` changes.
    let rows: readonly HTMLElement[] = []
    // The place last chosen without Shift, where a span begins.
    let anchor = 0
    let typed = ''
    let typedAt = 0

    const trail = make('nav', 'trail')
    const list = make('ul', 'list')
    const name = document.createElement('input')
    const kind = document.createElement('select')
    const problem = make('p', 'problem')
    const chooseButton = button(chooseWords, 'usual', finish)
    const cancelButton = button(words.cancel, '', () => void ask('cancel'))
    const up = button('', 'plain', () => void goUp())
    const placeButtons = places.map(place => button(place.name, 'place', () => void go(place.path)))
    const footer = make('footer', '')

    up.append(icon('up'))
    up.title = words.up
    up.setAttribute('aria-label', words.up)
    // Focusable by script but not by Tab, for `focusRow` when there are no rows.
    list.tabIndex = -1
    list.setAttribute('role', 'listbox')
    list.setAttribute('aria-label', words.files)
    list.setAttribute('aria-multiselectable', String(choose === 'files'))
    name.value = suggested
    name.spellcheck = false
    name.dir = 'auto'
    name.setAttribute('aria-label', words.name)
    name.addEventListener('input', refresh)
    name.addEventListener('keydown', event => {
      if (event.key === 'Enter') finish()
    })
    kind.setAttribute('aria-label', words.kind)
    // The options keep the order of `kinds`, so the selected index is what the main process needs
    // to find the filter.
    kind.append(...kinds.map((each, place) => new Option(each, String(place))))
    kind.addEventListener('change', () => void go(folder.path))
    problem.setAttribute('role', 'status')
    const side = make('nav', 'places', ...placeButtons)
    side.setAttribute('aria-label', words.places)
    document.body.append(
      make('main', 'files', side, make('header', '', up, trail), list, make('section', '', problem, footer)),
    )
    list.addEventListener('keydown', pressed)
    draw()
    if (saves) selectStem()
    else focusRow(0)

    async function go(path: string) {
      // A select without options has index -1, which becomes 0. With no kinds, the main process
      // finds no filter at 0 and lists all files.
      folder = await ask('list', path, Math.max(kind.selectedIndex, 0))
      draw()
      focusRow(0)
    }

    async function goUp() {
      // Remembered before `go` replaces `folder`, so that the row of the folder just left can get
      // the focus.
      const from = folder.path
      // The trail ends with the current folder, so its parent is the last but one. For `/home/a`
      // that is `/home`; the root has a single step, and nothing happens.
      const above = folder.trail.at(-2)
      if (!above) return
      await go(above.path)
      focusRow(folder.entries.findIndex(({ path }) => path === from))
    }

    // Rebuilds everything that depends on `folder`. It leaves the typed name alone, and it also
    // restores the footer after an offer to replace.
    function draw() {
      chosen.clear()
      trail.replaceChildren(...folder.trail.map(step => button(step.name, 'plain', () => void go(step.path))))
      trail.lastElementChild?.setAttribute('aria-current', 'page')
      // Scrolls to the end of the trail, where the current folder stands. In a right-to-left page
      // `scrollLeft` runs from 0 down to negative values.
      trail.scrollLeft = document.dir === 'rtl' ? -trail.scrollWidth : trail.scrollWidth
      for (const [at, place] of placeButtons.entries()) {
        place.toggleAttribute('aria-current', places[at]?.path === folder.path)
      }
      rows = folder.entries.map(row)
      list.replaceChildren(...rows)
      if (rows.length === 0) list.append(make('li', 'empty', folder.problem ?? words.empty))
      problem.textContent = ''
      // The name field is for saving only, and a choice of kinds appears only when there is more
      // than one.
      footer.replaceChildren(
        ...(saves ? [name] : []),
        ...(kinds.length > 1 ? [kind] : []),
        cancelButton,
        chooseButton,
      )
      refresh()
    }

    function row(entry: FolderEntry, place: number): HTMLElement {
      const title = make('span', 'name', entry.name)
      title.title = entry.name
      title.dir = 'auto'
      const made = make(
        'li',
        entry.isFolder ? 'folder' : 'file',
        icon(entry.isFolder ? 'folder' : 'file'),
        title,
        make('span', 'size', make('bdi', '', entry.size)),
        make('span', 'changed', entry.changed),
      )
      made.tabIndex = -1
      made.setAttribute('role', 'option')
      made.addEventListener('click', event => {
        const adds = event.ctrlKey || event.metaKey
        // Shift wins when it is held together with Ctrl or Command.
        choosePlace(place, event.shiftKey ? 'span' : adds ? 'add' : 'only')
      })
      made.addEventListener('dblclick', () => enter(entry))
      return made
    }

    function focusRow(place: number) {
      // Clamps to the rows that exist, so a place of -1 from a failed search focuses the first
      // row. Without rows the result is -1, which finds no row.
      const at = Math.min(Math.max(place, 0), rows.length - 1)
      // Only one row can be reached by Tab; the arrow keys move between rows.
      for (const [each, made] of rows.entries()) made.tabIndex = each === at ? 0 : -1
      // In an empty folder the list itself hears the keys.
      const focused = rows[at] ?? list
      focused.focus()
    }

    // Changes the selection by position. Unless several files may be chosen, each way of choosing
    // acts as `only`. A span replaces the selection: with the anchor at 2, Shift on 5 takes the
    // files in rows 2 to 5, and Shift on 3 afterwards takes rows 2 to 3.
    function choosePlace(place: number, how: 'only' | 'add' | 'span') {
      const entry = folder.entries[place]
      if (!entry) return
      const isOne = choose !== 'files' || how === 'only'
      if (isOne) chosen.clear()
      if (!isOne && how === 'span') {
        chosen.clear()
        const [first, last] = [Math.min(anchor, place), Math.max(anchor, place)]
        // Folders within a span are left out.
        for (const each of folder.entries.slice(first, last + 1)) if (!each.isFolder) chosen.add(each.path)
      } else if (!isOne && chosen.has(entry.path)) chosen.delete(entry.path)
      else chosen.add(entry.path)
      // A span keeps its anchor, so that the next one can grow or shrink from the same row.
      if (how !== 'span') anchor = place
      // Choosing an existing file while saving takes over its name; a folder leaves the typed name
      // as it is.
      if (saves && !entry.isFolder) name.value = entry.name
      focusRow(place)
      refresh()
    }

    /** Shows the selection, and enables the confirm button when it is valid. */
    function refresh() {
      for (const [place, made] of rows.entries()) {
        made.setAttribute('aria-selected', String(chosen.has(folder.entries[place]?.path ?? '')))
      }
      // Choosing a folder is always possible, because `finish` falls back to the one that is open.
      chooseButton.disabled = saves ? name.value.trim() === '' : choose !== 'folder' && chosen.size === 0
    }

    function enter(entry: FolderEntry) {
      if (entry.isFolder) void go(entry.path)
      else finish()
    }

    // Confirms according to the mode. When files are wanted but a folder is among the chosen, the
    // button opens that folder in the list instead of ending the dialog.
    function finish() {
      const inside = folder.entries.find(({ path, isFolder }) => isFolder && chosen.has(path))
      if (saves) void save(folder.path, name.value, false)
      else if (choose === 'folder') void ask('open', chosen.size > 0 ? [...chosen] : [folder.path])
      else if (inside) void go(inside.path)
      else if (chosen.size > 0) void ask('open', [...chosen])
    }

    async function save(into: string, wanted: string, replaces: boolean) {
      const refusal = await ask('save', into, wanted, Math.max(kind.selectedIndex, 0), replaces)
      // No refusal means that the main process took the path and is closing the window.
      if (!refusal) return
      problem.textContent = refusal.words
      // The file that was asked about, whatever is pressed in the list meanwhile.
      if (refusal.isThere) offerToReplace(() => void save(into, wanted, true))
    }

    function offerToReplace(replace: () => void) {
      // Drawing again brings back the usual footer and removes the question; the name stays, ready
      // to be changed.
      const keep = button(words.keep, 'usual', () => {
        draw()
        selectStem()
      })
      footer.replaceChildren(button(words.replace, '', replace), keep)
      keep.focus()
    }

    function selectStem() {
      name.focus()
      // Selects the name without its extension: in `report.pdf` the dot is at 6, so `report` is
      // selected. With no dot, or only a leading one, the whole name is.
      const stem = name.value.lastIndexOf('.')
      name.setSelectionRange(0, stem > 0 ? stem : name.value.length)
    }

    function pressed(event: KeyboardEvent) {
      // This is -1 when the list itself has the focus; ArrowDown then leads to row 0.
      const place = rows.findIndex(made => made.matches(':focus'))
      const steps: Readonly<Record<string, number>> = {
        ArrowDown: place + 1,
        ArrowUp: place - 1,
        PageDown: place + 10,
        PageUp: place - 10,
        Home: 0,
        End: rows.length - 1,
      }
      const next = steps[event.key]
      const entry = folder.entries[place]
      if (next !== undefined) {
        // Stops at the first and last row. In an empty folder it gives -1, which `choosePlace`
        // ignores.
        const within = Math.min(Math.max(next, 0), rows.length - 1)
        choosePlace(within, event.shiftKey ? 'span' : 'only')
      } else if (event.key === 'Enter' && entry) enter(entry)
      else if (event.key === ' ' && Date.now() - typedAt > 800) choosePlace(place, 'add')
      else if (event.key === 'Backspace') void goUp()
      else if (event.key === 'a' && (event.ctrlKey || event.metaKey)) {
        // Where several files may be chosen, this spans the whole list and so selects its files
        // without its folders.
        anchor = 0
        choosePlace(rows.length - 1, 'span')
      } else if (event.key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey)
        lookFor(event.key)
      else return
      // Reached only by keys handled above, which would otherwise also scroll the list or act in
      // the browser.
      event.preventDefault()
    }

    /** Goes to the next name that begins with what is being typed. */
    function lookFor(letter: string) {
      // `r` and then `e` within 800 ms looks for `re`; after a longer pause, `e` starts a new
      // search.
      typed = Date.now() - typedAt > 800 ? letter : typed + letter
      typedAt = Date.now()
      const found = folder.entries.findIndex(entry =>
        entry.name.toLowerCase().startsWith(typed.toLowerCase()),
      )
      if (found >= 0) choosePlace(found, 'only')
    }
  }
}
