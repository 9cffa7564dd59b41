/** What the order book's links, fields and buttons do. It runs in the page. */
export function productScript(words: { readonly justAdded: string; readonly notified: string }): void {
  const all = (selector: string) => Array.from(document.querySelectorAll<HTMLElement>(selector))
  const show = (selector: string, isShown = true) => {
    for (const element of all(selector)) element.hidden = !isShown
  }
  const badge = (text: string) => `<span class="badge">${text}</span>`

  document.addEventListener('click', event => {
    // One listener on the document also serves buttons in rows added later. closest finds the link
    // or button even when the click lands on something inside it.
    const pressed = event.target instanceof Element && event.target.closest<HTMLElement>('a, button')
    if (!pressed) return
    // Links without data-view, such as the one for signing out, are left to the browser.
    if (pressed.dataset.view) {
      event.preventDefault()
      for (const link of all('[aria-current]')) link.removeAttribute('aria-current')
      pressed.setAttribute('aria-current', 'page')
      // A link's data-view must equal the id of its section, or no section would stay visible.
      for (const view of all('section')) view.hidden = view.id !== pressed.dataset.view
    }
    if (pressed.id === 'new') show('.scrim')
    if (pressed.matches('td button')) pressed.outerHTML = badge(words.notified)
    if (pressed.id === 'build') {
      show('#empty', false)
      show('#ovens')
    }
  })

  document.querySelector('form')?.addEventListener('submit', event => {
    event.preventDefault()
    const row = document.querySelector('tbody')?.insertRow(0)
    if (!row) return
    row.className = 'fresh'
    // The fields are taken in the order of the markup, which has to be that of the columns:
    // customer, order, pick-up. The search field stands outside the form.
    for (const field of document.querySelectorAll<HTMLInputElement>('form input')) {
      row.insertCell().textContent = field.value
    }
    row.insertCell().innerHTML = badge(words.justAdded)
    const [orders, loaves] = all('.counts b')
    // Counted after the row went in, so the first new order turns 6 into 7. The loaves rise by 2
    // whatever was typed, from 10 to 12.
    if (orders) orders.textContent = String(all('tbody tr').length)
    if (loaves) loaves.textContent = String(Number(loaves.textContent) + 2)
    show('.scrim', false)
  })

  const search = document.querySelector<HTMLInputElement>('[type=search]')
  search?.addEventListener('input', () => {
    for (const row of all('tbody tr')) {
      // The match heeds upper and lower case and looks at the customer's cell alone. An empty
      // search shows every row again.
      row.hidden = !row.firstElementChild?.textContent.includes(search.value)
    }
  })
}
