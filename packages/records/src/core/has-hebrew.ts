export function hasHebrew(text: string): boolean {
  return /\p{Script=Hebrew}/u.test(text)
}
