/** An answer in whole paragraphs. Links and other marks inside them are HTML already. */
export function paragraphs(...texts: readonly string[]): string {
  return texts.map(text => `<p>${text}</p>`).join('')
}

/** A list whose items begin with what they are about. */
export function list(...items: readonly (readonly [about: string, text: string])[]): string {
  return `<ul>${items.map(([about, text]) => `<li><strong>${about}</strong>: ${text}</li>`).join('')}</ul>`
}
