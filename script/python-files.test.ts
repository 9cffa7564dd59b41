import { execFileSync } from 'node:child_process'
import { expect, test } from 'vitest'
import { NO_PYTHON } from '../apps/desktop/testing/system-gaps.ts'
import { projectFiles, ROOT } from './project-files.ts'

test.skipIf(NO_PYTHON)('Python reads all its files without a warning, and knows each name in them', () => {
  const files = projectFiles('{apps,packages,script}/**/*.py')
  const args = ['-W', 'error', 'script/check-python.py', ...files]
  expect(execFileSync('/usr/bin/python3', args, { cwd: ROOT, encoding: 'utf8' })).toBe('')
})
