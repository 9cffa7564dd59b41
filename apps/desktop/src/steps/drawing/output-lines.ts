import { StringDecoder } from 'node:string_decoder'

/**
 * A listener for a program's output that passes on each whole line. A progress bar ends its lines with a bare return.
 */
export function outputLines(onLine: (line: string) => void): (piece: Buffer | string) => void {
  const decoder = new StringDecoder()
  let unfinished = ''
  return piece => {
    const lines = (unfinished + decoder.write(piece)).split(/[\r\n]+/)
    unfinished = lines.pop() ?? ''
    for (const line of lines) onLine(line)
  }
}
