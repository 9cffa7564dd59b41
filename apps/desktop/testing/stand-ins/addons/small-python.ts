import { execFileSync } from 'node:child_process'
import { globSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { zipOf } from '../zip-of.ts'

const SYSTEM_PYTHON = '/usr/bin/python3'

/** The system's own pip. */
export function pipWheel(): Buffer {
  const [wheel] = globSync('/usr/share/python-wheels/pip-*.whl')
  if (!wheel)
    throw new Error('The Add-on tests need the system package python3-pip-whl: run script/bootstrap.')
  return readFileSync(wheel)
}

/**
 * Stands in for the embeddable Python. Its "python.exe" runs the system's Python through a link with a search path of
 * its own, so that the installer's sitecustomize.py runs, and points pip at `indexUrl`.
 */
export function embeddablePython(indexUrl: string): Buffer {
  const library = execFileSync(SYSTEM_PYTHON, ['-c', 'import os; print(os.path.dirname(os.__file__))'])
    .toString()
    .trim()
  const program = `#!/bin/sh
linked="$(dirname "$0")/linked"
[ -e "$linked" ] || ln -sf ${SYSTEM_PYTHON} "$linked"
case "$2" in
  *.whl/pip) unset HTTP_PROXY http_proxy ALL_PROXY all_proxy; exec "$linked" "$@" --index-url ${indexUrl} --retries 0 ;;
  *) exec "$linked" "$@" ;;
esac
`
  return zipOf(
    { name: 'python.exe', text: program, mode: 0o100755 },
    { name: 'linked._pth', text: ['.', library, `${library}/lib-dynload`, 'import site', ''].join('\n') },
  )
}

/** The wheel of a pure Python package at version 1.0. */
export function wheelOf(name: string, modules: Readonly<Record<string, string>>): Buffer {
  const files = {
    ...modules,
    [`${name}-1.0.dist-info/METADATA`]: `Metadata-Version: 2.1\nName: ${name}\nVersion: 1.0\n`,
    [`${name}-1.0.dist-info/WHEEL`]: 'Wheel-Version: 1.0\nRoot-Is-Purelib: true\nTag: py3-none-any\n',
    [`${name}-1.0.dist-info/RECORD`]: '',
  }
  return zipOf(...Object.entries(files).map(([path, text]) => ({ name: path, text })))
}

/** What Vellora's wrapper uses of Chatterbox's libraries, by package. It really speaks, with FFmpeg's English voice. */
export const SMALL_CHATTERBOX = {
  torch: modulesOf('torch'),
  perth: modulesOf('perth'),
  chatterbox: modulesOf('chatterbox'),
}

function modulesOf(name: string): Readonly<Record<string, string>> {
  const folder = join(import.meta.dirname, 'small-chatterbox')
  const files = readdirSync(join(folder, name)).map(file => `${name}/${file}`)
  return Object.fromEntries(files.map(file => [file, readFileSync(join(folder, file), 'utf8')]))
}
