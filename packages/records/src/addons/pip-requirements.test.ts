import { expect, test } from 'vitest'
import { cpuMsOf } from '../fixtures/cpu-time.ts'
import { pipPackageCount, pipRequirementProblems, requirementLines } from './pip-requirements.ts'

const HASH = `--hash=sha256:${'0a'.repeat(32)}`

test('a package over several lines, with its comments, is one line', () => {
  const text = `# voices\r\n\r\ntorch==2.6.0 \\\r\n    ${HASH} \\\r\n  ${HASH} # the wheel\r\n`
  expect(requirementLines(text)).toEqual([`torch==2.6.0 ${HASH} ${HASH}`])
  expect(pipPackageCount(text)).toBe(1)
})

test.each([
  `uvicorn[standard]==0.54.0 ; python_version >= "3.13" ${HASH}`,
  `onnx-weekly==1.24.0.dev20261102 ${HASH}`,
])('a pinned package passes: %s', line => {
  expect(pipRequirementProblems(line)).toEqual([])
})

test.each([
  ['', 'The Python packages list has no package in it.'],
  [
    '--index-url https://example.org',
    'The Python packages list has an option line (--index-url), which an entry may not carry.',
  ],
  [`torch>=2 ${HASH}`, 'The package torch> is not pinned to one version and to the SHA-256 of its wheel.'],
  [
    `torch==2.6.0 ${HASH.toUpperCase()}`,
    'The package torch is not pinned to one version and to the SHA-256 of its wheel.',
  ],
  [
    `torch==2.6.0#new ${HASH}`,
    'The package torch is not pinned to one version and to the SHA-256 of its wheel.',
  ],
  [
    `torch==2.6.0 ; python_version > "3" --global-option=x ${HASH}`,
    'The package torch is not pinned to one version and to the SHA-256 of its wheel.',
  ],
  ...['\r', '\f', '\u0085', '\u2028'].map(lineEnd => [
    `torch==2.6.0 ${HASH} # the wheel${lineEnd}--index-url https://example.org`,
    'The Python packages list has an option line (--index-url), which an entry may not carry.',
  ]),
  ['#'.repeat(400_001), 'The Python packages are listed in more text than an entry may carry.'],
])('what pip could not check is refused: %#', (text, problem) => {
  expect(pipRequirementProblems(text)).toEqual([problem])
  expect(pipPackageCount(text)).toBe(0)
})

test('a long text is read quickly, whatever it holds', () => {
  const texts = [`${' #'.repeat(199_000)}\u2028`, 'a '.repeat(199_000), `a==1;${' --hash='.repeat(49_000)}`]
  expect(cpuMsOf(() => texts.map(pipRequirementProblems))).toBeLessThan(2000)
})
