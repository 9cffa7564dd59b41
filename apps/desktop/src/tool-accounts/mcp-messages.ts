import { parsedJson } from '@vellora/records/core/parsed.ts'

/** The JSON messages of an event stream, in their order. */
export function eventStreamMessages(text: string): readonly unknown[] {
  const events = text.replace(/\r\n?/g, '\n').split(/\n{2,}/)
  return events.flatMap(event => {
    const data = event.split('\n').flatMap(line => /^data: ?(.*)$/s.exec(line)?.[1] ?? [])
    return parsedJson(data.join('\n')) ?? []
  })
}
