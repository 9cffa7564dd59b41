/*
 * Checks, in a child Node.js process that exits while its work is still pending, that the exit
 * handler removes the scratch folder.
 */
import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'

test('a program that ends in the middle of its work leaves no scratch folder behind', () => {
  const module = new URL('./work-folders.ts', import.meta.url).href
  const script = `import { writeFileSync } from 'node:fs'
    import { inScratchFolder } from '${module}'
    void inScratchFolder('vellora-test-', async folder => {
      writeFileSync(folder + '/half', '')
      console.log(folder)
      process.exit()
    })`
  const folder = execFileSync(process.execPath, ['--input-type=module', '-e', script], { encoding: 'utf8' })
  expect(folder).toContain('vellora-test-')
  // console.log ends the path with a line break, so it is trimmed before the lookup.
  expect(existsSync(folder.trim())).toBe(false)
})
