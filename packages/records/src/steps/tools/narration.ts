import { fieldsOf, isNotBlank, parsedJson, type ReadResult, unreadable } from '../../core/parsed.ts'

/** Reads the text to be read aloud out of a script file. */
export function readNarration(text: string): ReadResult<string> {
  const script = parsedJson(text)
  if (script === undefined) {
    return unreadable('The script file is not JSON, so Vellora cannot find the narration in it.')
  }
  const { narration } = fieldsOf(script)
  return isNotBlank(narration)
    ? { ok: true, value: narration }
    : unreadable('The script has no "narration" text to read aloud.')
}
