import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { fileLogger } from './file-logger.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vellora-log-'))
})
afterEach(() => rmSync(folder, { recursive: true }))

test('lines stand in the order they were logged, each with its time and level', async () => {
  const path = join(folder, 'logs', 'main.log')
  const logger = fileLogger(path)
  logger.info('one')
  logger.warn('two')
  logger.error(Object.assign(new Error('three'), { stack: '' }))
  await logger.flush()
  const lines = readFileSync(path, 'utf8').split('\n')
  expect(lines.map(line => line.slice(24))).toEqual([' INFO one', ' WARN two', ' ERROR three', ''])
  expect(lines[0]?.slice(0, 24)).toBe(new Date(lines[0]?.slice(0, 24) ?? '').toISOString())
})

test('a log that grows past its size becomes the older one, but never an empty one', async () => {
  const path = join(folder, 'main.log')
  const longLine = 'x'.repeat(200)
  const logger = fileLogger(path, 100)
  for (const line of [longLine, 'short', 'last']) {
    logger.info(line)
    await logger.flush()
  }
  expect(readFileSync(`${path}.1`, 'utf8')).toContain(longLine)
  expect(readFileSync(path, 'utf8')).toMatch(/short\n.*last\n$/)
})

test('a file that cannot be written loses its lines and nothing else', async () => {
  writeFileSync(join(folder, 'taken'), '')
  const logger = fileLogger(join(folder, 'taken', 'main.log'))
  logger.info('lost')
  await expect(logger.flush()).resolves.toBeUndefined()
})

test('after uncaught failures the process goes on, says each once, and leaves its last lines at its end', () => {
  const path = join(folder, 'main.log')
  const script = `
    const { fileLogger } = await import(${JSON.stringify(new URL('file-logger.ts', import.meta.url))})
    const { keepGoingAfterUncaughtErrors } = await import(${JSON.stringify(new URL('uncaught-errors.ts', import.meta.url))})
    const logger = fileLogger(${JSON.stringify(path)})
    keepGoingAfterUncaughtErrors(process, logger)
    for (const failure of ['A', 'A', 'B', 'A']) {
      await new Promise(next => { setTimeout(next); Promise.reject(failure) })
    }
    setTimeout(() => { throw new Error('thrown') })
    // A line that is just being written when the process ends may stand there twice.
    setTimeout(() => logger.flush().then(() => { logger.info('one'); logger.info('the last'); process.exit() }), 50)`
  execFileSync(process.execPath, ['--input-type=module', '-e', script], { stdio: 'pipe' })
  const log = readFileSync(path, 'utf8')
  expect(log.match(/nobody caught it: \w/g)).toEqual(['A', 'B', 'A'].map(name => `nobody caught it: ${name}`))
  expect(log).toMatch(/An error nobody caught in the main process: Error: thrown\n {4}at/)
  expect(log).toMatch(/INFO one\n.*INFO the last\n$/)
})
