import { parsedJson } from '@vellora/records/core/parsed.ts'

/** The JSON messages of an event stream, in their order. */
export function eventStreamMessages(text: string): readonly unknown[] {
  return text.split(/(?:\r\n|\n|\r){2,}/).flatMap(event => {
    const data = event
      .split(/\r\n|\n|\r/)
      .filter(line => line.startsWith('data:'))
      .map(line => line.slice('data:'.length).replace(/^ /, ''))
      .join('\n')
    return parsedJson(data) ?? []
  })
}
