import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join, relative, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { HEBREW, HEBREW_TABLES } from '@vellora/hebrew/he.ts'
import { AI_ACCOUNT_NAMES, AI_MODELS } from '@vellora/records/accounts/ai-accounts.ts'
import { PLATFORM_NAMES } from '@vellora/records/channels/channel.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { addWords, spokenIn } from '@vellora/records/core/words.ts'
import { inLanguage, isHalfEnglish } from '@vellora/records/making/failure-words.ts'
import { isExampleId } from '@vellora/records/recipes/examples.ts'
import { POST_FONTS } from '@vellora/records/text-style/post-fonts.ts'
import {
  englishTexts,
  GAP,
  readSource,
  type Source,
  saidIn,
  textsSent,
  textsWorded,
} from './english-texts.ts'
import { isIn } from './layers.ts'
import { projectFiles, ROOT, withSlashes } from './project-files.ts'

/** The tool server's protocol speaks to the AI. */
const REFUSES_PEOPLE = /^apps\/desktop\/src\/(?!agent-tools\/mcp-)/

/** A Post tells people whatever stopped a step of it, but not what its helpers say in processes of their own. */
const MAKES_POSTS =
  /^apps\/desktop\/src\/(making\/(job|process|sources)|post-upload|programs|runner|steps(?!\/(drawing\/compositions\/|pictures\/see-footage|speech\/hear-song)))\//

/** The online service writes these fields in English, and the application hands them to `t` as they come. */
const SENDS_SENTENCES = /^apps\/online-service\/src\/(routes|domain)\//
const SENTENCE_FIELDS = ['detail', 'why', 'reason', 'note', 'text', 'label', 'short']
/** Not a code, and not filled in on the spot: the records take such a sentence apart themselves. */
const SENTENCE = /^\p{Lu}[^{]* [^{]*$/u

/** What a step says of its work while it runs, which its row shows, and why a Clip was left out. */
const SAID_IN_FIELDS = [
  { folders: /^apps\/desktop\/src\/(programs|runner|steps)\//, field: 'note' },
  { folders: /^apps\/desktop\/src\/handoff\//, field: 'why' },
]

/** The same in every language. They are taken for texts where a file says another table's `name`. */
const PROPER_NAMES = new Set([
  ...['Chatterbox', 'Claude Code', 'ElevenLabs', 'Grok', 'HeyGen', 'Higgsfield'],
  ...['Kick', 'Snipwell', 'Twitch', 'yt-dlp'],
  ...Object.values(PLATFORM_NAMES),
  ...Object.values(AI_ACCOUNT_NAMES),
  ...[...POST_FONTS, ...Object.values(AI_MODELS).flat()].map(({ name }) => name),
])

/**
 * Readers find things wrong in English, and that is recognised where a person is told why a step stopped. These say it
 * only to the AI and to the log.
 */
const TELLS_NOBODY =
  /^packages\/records\/src\/(agent\/(changes|tools)|help|addons\/routing|builds\/build-change|planning\/(compose|fit|for-line))|^apps\/desktop\/src\/first-use/
const WHOLE_SENTENCE = /\p{L}.* .*\.$/su

const { values: asked, positionals: folders } = parseArgs({
  allowPositionals: true,
  options: { count: { type: 'boolean' }, check: { type: 'boolean' } },
})

addWords('he', HEBREW)
const sources = new Map<string, Source>()
/** By the file that they are written in, which need not be the one that shows them. */
const missing = new Map<string, Set<string>>()
for (const file of sourceFiles()) {
  for (const text of missingIn(file)) {
    const place = [file, ...importsOf(file)].find(each => sourceTexts(each).written.includes(text)) ?? file
    missing.set(place, (missing.get(place) ?? new Set()).add(text))
  }
}

if (asked.count) {
  const packages = Map.groupBy(missing, ([file]) => file.split('/').slice(0, 2).join('/'))
  for (const [name, files] of packages) console.log(`${sumOf(files.map(([, { size }]) => size))} ${name}`)
} else {
  for (const [file, texts] of missing) {
    console.log([file, ...[...texts].map(text => `  ${JSON.stringify(text)}`)].join('\n'))
  }
}
const translated = HEBREW_TABLES.flatMap(table => Object.keys(table))
const twice = translated.filter((text, index) => translated.indexOf(text) < index)
for (const text of twice) console.log(`Two tables translate ${JSON.stringify(text)}: keep one`)
const isSaid =
  folders.length > 0 ? () => true : saidIn(sourceFiles().filter(isNoTranslation).map(sourceTexts))
const gone = translated.filter(text => !isSaid(text))
for (const text of gone) console.log(`Nothing says ${JSON.stringify(text)} any more: remove its Hebrew`)
if (asked.check && missing.size + twice.length + gone.length > 0) process.exitCode = 1

function isNoTranslation(file: string): boolean {
  return !isIn(file, 'packages/hebrew')
}

function sourceFiles(): string[] {
  const within = folders.map(folder => withSlashes(relative(ROOT, resolve(folder))))
  return projectFiles('{packages,apps}/*/src/**/*.{ts,tsx}')
    .filter(file => !/\.test\.tsx?$|\/fixtures\//.test(file))
    .filter(file => within.length === 0 || within.some(folder => isIn(file, folder)))
    .sort()
}

function missingIn(file: string): string[] {
  const source = sourceTexts(file)
  const imported = importsOf(file).map(sourceTexts)
  const { translated, refused, thrown } = englishTexts(source, imported)
  const refusals = [...(REFUSES_PEOPLE.test(file) ? refused : []), ...(MAKES_POSTS.test(file) ? thrown : [])]
  const sent = SENDS_SENTENCES.test(file) ? [...textsSent(source, imported, SENTENCE_FIELDS)] : []
  const fields = SAID_IN_FIELDS.filter(({ folders }) => folders.test(file)).map(({ field }) => field)
  const said = textsSent(source, imported, fields)
  const found = [...textsWorded(source, imported)].filter(text => !translated.has(text))
  const unrecognised = TELLS_NOBODY.test(file) ? [] : source.problems.filter(text => !isRecognised(text))
  return [
    ...found,
    ...unrecognised,
    ...[...translated, ...said, ...sent.filter(text => SENTENCE.test(text))].filter(text => !hasHebrew(text)),
    ...refusals.filter(
      text => !isKey(text) && (text.includes(GAP) || !(translated.has(text) || hasHebrew(text))),
    ),
  ]
}

/** A sentence filled with a constant stands among the words with the constant in it. */
function hasHebrew(text: string): boolean {
  const pieces = text.split(GAP)
  // Such a form only says in which order others stand.
  if (!/\p{L}/u.test(text.replace(/\{\w+\}/g, ''))) return true
  if (pieces.length === 1) return Object.hasOwn(HEBREW, text) || PROPER_NAMES.has(text) || isKey(text)
  return Object.keys(HEBREW).some(english => pieces.every(piece => english.includes(piece)))
}

/** Whether a reader's sentence is said in Hebrew, whatever fills it: a number, or words that are known. */
function isRecognised(text: string): boolean {
  if (!WHOLE_SENTENCE.test(text)) return true
  return [
    ['1', '1'],
    ['Part 1', '1'],
    ['Part 1', 'Part 1'],
  ].some(([first = '', others = '']) => {
    const filled = text.replace(GAP, first).replaceAll(GAP, others)
    return spokenIn('he', () => {
      const said = inLanguage(filled)
      return said !== undefined && !isHalfEnglish(said)
    })
  })
}

/** A step's key, or the id of an Example or a request, which is taken for a text as a proper name is. */
function isKey(text: string): boolean {
  return /^[a-z]+[_-]\S+$/.test(text) || isExampleId(text)
}

function sourceTexts(file: string): Source {
  const known = sources.get(file)
  if (known) return known
  const read = readSource(file, readFileSync(join(ROOT, file), 'utf8'))
  sources.set(file, read)
  return read
}

function importsOf(file: string): string[] {
  return sourceTexts(file).imports.flatMap(name => ownFile(name, file) ?? [])
}

/** The project's own source that an import names. */
function ownFile(name: string, importer: string): string | undefined {
  if (!/^(\.|@vellora\/).*\.tsx?$/.test(name)) return undefined
  try {
    return withSlashes(relative(ROOT, createRequire(join(ROOT, importer)).resolve(name)))
  } catch {
    return undefined
  }
}
