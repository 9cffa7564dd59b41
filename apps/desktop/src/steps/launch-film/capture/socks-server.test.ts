import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'

/** In a process of its own, which a server that stands still would hold up for good. */
const GREETED_IN_PIECES = `
  import { connect } from 'node:net'
  import { startSocksServer } from '${new URL('./socks-server.ts', import.meta.url)}'
  const { address } = await startSocksServer(async () => { throw new Error('Nothing is reached.') })
  const socket = connect(new URL(address).port, '127.0.0.1')
  socket.write(Uint8Array.of(5))
  setTimeout(() => socket.write(Uint8Array.of(1, 0)), 50)
  socket.on('data', answer => { console.log(answer.toString('hex')); process.exit() })`

test('a greeting that comes in pieces is waited for, and holds up nothing else', async () => {
  const args = ['--no-warnings', '--input-type=module', '--eval', GREETED_IN_PIECES]
  const { stdout } = await promisify(execFile)(process.execPath, args, {
    timeout: 60_000,
    killSignal: 'SIGKILL',
  })
  expect(stdout).toBe('0500\n')
})
