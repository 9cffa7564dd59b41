const buttons = document.querySelectorAll('form button')

// A second press would find its link used up by the first, and say that nothing was done.
addEventListener('submit', () => {
  for (const button of buttons) button.setAttribute('disabled', '')
})
// Whoever comes back to the form may send it again.
addEventListener('pageshow', () => {
  for (const button of buttons) button.removeAttribute('disabled')
})
