/*
 * Words what is told about a finished render: the length of each file along the way, and what was
 * done about a video over its size limit. The lengths gather in a list that is read as one text at
 * the end.
 */
import { probeMedia } from '../../../programs/probe-media.ts'
import type { SizeLimitResult } from '../upload/size-limit.ts'

/** Notes how long each file of a render came out, to show where a short sound lost its end. */
export function createLengthNotes(ffprobe: string, signal: AbortSignal) {
  // Held in the closure and not on the object, so `note` can be handed on by itself as a callback.
  const notes: string[] = []
  return {
    async note(what: string, file: string): Promise<void> {
      // A file that cannot be probed is noted as such instead of failing the render over a note.
      const facts = await probeMedia(ffprobe, file, { signal }).catch(() => undefined)
      const lengths = [
        facts?.video && `picture ${facts.video.seconds.toFixed(3)} s`,
        facts?.audio && `sound ${facts.audio.seconds.toFixed(3)} s`,
      ]
      notes.push(`${what}: ${lengths.filter(Boolean).join(', ') || 'could not be read'}`)
    },
    text: () => notes.join('; '),
  }
}

export function shrunkNote(
  result: Exclude<SizeLimitResult, { done: 'fits' }>,
  limitMb: number,
  seconds: number,
): string {
  const cameOut = `The video came out at ${sizeText(result.from)}, over the ${limitMb} MB limit`
  if (result.done === 'too long') {
    return `${cameOut}, and at ${Math.round(seconds)} s long no picture worth keeping fits under it, so it is as it was.`
  }
  const kilobits = Math.round(result.pictureBitsPerSecond / 1000)
  // Compares the exact size, while the text rounds to one decimal: 50.04 MB against a limit of 50
  // reads as "50.0 MB" and still counts as over.
  const stillOver =
    megabytesOf(result.to) > limitMb ? ' It is still over the limit, which Check 2 will say.' : ''
  return `${cameOut}, so its picture was encoded again at ${kilobits} kbit/s and is ${sizeText(result.to)}. Its sound is as it was.${stillOver}`
}

function megabytesOf(bytes: number): number {
  // A megabyte is 1024 x 1024 bytes here, so 52,428,800 bytes are 50.0 MB.
  return bytes / 1024 ** 2
}

function sizeText(bytes: number): string {
  return `${megabytesOf(bytes).toFixed(1)} MB`
}
