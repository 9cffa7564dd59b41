import { existsSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { fail, hasProgram, IS_WINDOWS, ROOT, run, runQuietly } from './commands.mjs'

/** The programs that npm doesn't have. */
export async function installSystemPrograms({ forTests }) {
  if (process.platform !== 'linux') return needFfmpeg()
  const args = forTests ? ['--for-tests', ...missingForTests()] : []
  if (!(await run(join(ROOT, 'script/setup/install-programs'), args))) process.exit(1)
}

function missingForTests() {
  const wheels = '/usr/share/python-wheels'
  return [
    ...(runQuietly('/usr/bin/python3', ['-c', 'import numpy']) === undefined
      ? []
      : ['python3', 'python3-numpy']),
    ...(existsSync(wheels) && readdirSync(wheels).some(file => file.startsWith('pip-'))
      ? []
      : ['python3-pip-whl']),
    ...(hasProgram('dbus-run-session') ? [] : ['dbus']),
    ...(hasProgram('gnome-keyring-daemon') ? [] : ['gnome-keyring']),
    ...(hasProgram('Xvfb') ? [] : ['xvfb']),
    ...(hasProgram('openbox') ? [] : ['openbox']),
  ]
}

/** Chrome or Edge is looked for by Vellora itself, which names what is missing. */
function needFfmpeg() {
  if (hasProgram('ffmpeg') && hasProgram('ffprobe')) return
  fail(
    IS_WINDOWS
      ? 'Vellora needs FFmpeg. In a terminal: winget install Gyan.FFmpeg. Then start again in a new terminal.'
      : 'Vellora needs FFmpeg. In a terminal: brew install ffmpeg. Then start again.',
  )
}
