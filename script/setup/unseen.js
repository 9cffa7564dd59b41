// For Windows' script host: runs a command without the terminal window that Windows opens for Node.js. Closing that
// window would end Vellora.
new ActiveXObject('WScript.Shell').Run(wordsFrom(0), 0)

function wordsFrom(place) {
  if (place === WScript.Arguments.length) return ''
  return ['"', WScript.Arguments(place), '" ', wordsFrom(place + 1)].join('')
}
