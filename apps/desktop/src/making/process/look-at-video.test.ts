import { execFile } from 'node:child_process'
import { readFile, writeFile } from 'node:fs/promises'
import { delimiter } from 'node:path'
import { promisify } from 'node:util'
import { expect, onTestFinished, test, vi } from 'vitest'
import { mediaFolder } from '../../runner/fixtures/test-media.ts'
import { createProcesses } from '../../runtime/processes.ts'
import { lookInOwnProcess, startLookProcess } from './look-at-video.ts'

const WAIT = { timeout: 60_000 }

test.skipIf(process.platform === 'win32')(
  'a look that hangs refuses nothing, and ends with its ffprobe',
  WAIT,
  async () => {
    const { path, write } = await mediaFolder()
    await write('stuck.mp4', 'no video')
    await writeFile(path('ffprobe'), '#!/bin/sh\necho $$ > "$0.pid"\nexec sleep 600\n', { mode: 0o755 })
    vi.stubEnv('PATH', [path(''), process.env.PATH].join(delimiter))
    onTestFinished(() => void vi.unstubAllEnvs())
    const warn = vi.fn()
    const look = lookInOwnProcess({
      start: () => startLookProcess(createProcesses()),
      config: { transcriberFolder: path(''), transcriberHome: path('') },
      logger: { warn },
    })
    const giveUp = new AbortController()
    const answer = look(path('stuck.mp4'), giveUp.signal)
    const pid = () => readFile(path('ffprobe.pid'), 'utf8').catch(() => '')
    await expect.poll(pid, WAIT).not.toBe('')

    giveUp.abort()
    expect(await answer).toBeUndefined()
    expect(warn).toHaveBeenCalledExactlyOnceWith(
      'The look at a video was stopped before the process answered.',
    )
    const isRunning = async () => {
      const { stdout } = await promisify(execFile)('ps', ['-o', 'stat=', '-p', (await pid()).trim()]).catch(
        () => ({ stdout: '' }),
      )
      return /^\s*[^Z\s]/.test(stdout)
    }
    await expect.poll(isRunning).toBe(false)
  },
)
