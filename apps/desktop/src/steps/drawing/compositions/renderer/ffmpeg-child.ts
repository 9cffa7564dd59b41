import { spawn } from 'node:child_process'
import type { Readable, Writable } from 'node:stream'
import { endedWith, lastWords } from '../../../../programs/run-program.ts'

export type FfmpegChild = {
  readonly stdin: Writable
  readonly stdout: Readable
  /** Waits for its end, and throws unless it ended well. */
  readonly ended: () => Promise<void>
  readonly stop: () => Promise<void>
}

/** An FFmpeg that frames are streamed to or from. It stays in the renderer's process group, and so ends with it. */
export function startFfmpeg(what: string, ffmpeg: string, args: readonly string[]): FfmpegChild {
  const child = spawn(ffmpeg, ['-v', 'error', ...args], { windowsHide: true })
  let stderr = ''
  child.stderr.on('data', piece => {
    stderr = (stderr + piece).slice(-4000)
  })
  // How it ended says more than a broken pipe.
  child.stdin.on('error', () => {})
  const problem = new Promise<string | undefined>(resolve => {
    child.on('error', ({ message }) => resolve(`could not be started: ${message}`))
    child.on('close', (code, signal) =>
      resolve(code === 0 ? undefined : `ended with ${endedWith(code, signal)}: ${lastWords(stderr)}`),
    )
  })
  return {
    stdin: child.stdin,
    stdout: child.stdout,
    async ended() {
      const words = await problem
      if (words) throw new Error(`${what} ${words}`)
    },
    async stop() {
      child.kill('SIGKILL')
      child.stdout.destroy()
      await problem
    },
  }
}
