import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** What leads to a desktop's screen, session and sound, or says its language. */
const OF_A_DESKTOP =
  /^(DISPLAY$|WAYLAND_|XAUTHORITY$|XDG_(CURRENT|RUNTIME|SESSION)_|DESKTOP_|GNOME_|GTK_|KDE_|QT_|PULSE_|LANG|LC_)/

/**
 * Its input has the folder, and closes with this process, however that ends. Then it deletes the folder and ends
 * whatever names it in its environment or, as a browser loses its own, in its command.
 */
const CLEANER = `
  read -r folder
  cat
  for signal in TERM TERM TERM KILL KILL; do
    left=$(echo "$folder" | grep -lsFf - /proc/[0-9]*/environ /proc/[0-9]*/cmdline | cut -d/ -f3 | sort -u)
    [ "$left" ] || break
    kill -s $signal $left
    sleep 0.5
  done
  rm -rf "$folder"`

/**
 * On Linux: an environment that shows nothing of the desktop it is used in, with a temporary folder of its own. What
 * was started in it and still runs ends with `clear`.
 */
export function ownSurroundings(env) {
  const folder = mkdtempSync(join(tmpdir(), 'vellora-test-'))
  const cleaner = spawn('/bin/sh', ['-c', CLEANER], {
    env: { PATH: env.PATH },
    stdio: ['pipe', 'ignore', 'ignore'],
    detached: true,
  })
  cleaner.stdin.write(`${folder}\n`)
  const others = Object.entries(env).filter(([name]) => !OF_A_DESKTOP.test(name))
  return {
    env: { ...Object.fromEntries(others), LANG: 'C.UTF-8', TMPDIR: folder, XDG_RUNTIME_DIR: folder },
    async clear() {
      cleaner.stdin.end()
      await once(cleaner, 'exit')
    },
  }
}
