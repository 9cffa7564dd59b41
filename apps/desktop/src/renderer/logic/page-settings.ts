/** One or two letters that stand for a Page or a person where there is no picture. */
export function initialsOf(name: string): string {
  const letters = name.split(/\s+/).flatMap(word => /[\p{L}\p{N}]/u.exec(word) ?? [])
  return letters.slice(0, 2).join('').toUpperCase()
}
