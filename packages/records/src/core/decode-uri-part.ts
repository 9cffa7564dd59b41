/** `decodeURIComponent` that returns `undefined` for malformed input. */
export function tryDecodeUriPart(part: string): string | undefined {
  try {
    return decodeURIComponent(part)
  } catch {
    return undefined
  }
}
