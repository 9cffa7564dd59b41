import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { parseSync } from 'vite'
import { projectFiles, ROOT } from './project-files.ts'

/** A source file, as far as it matters to the texts that people read. */
export type Source = {
  /** What `t` and `tn` are called with. */
  readonly translated: readonly unknown[]
  /** The functions that translate one of their arguments or refuse with it, and which. */
  readonly textFunctions: readonly TextFunction[]
  /** The arguments of each function's calls, by its name. */
  readonly calls: ReadonlyMap<string, readonly (readonly unknown[])[]>
  /** Refusals, which are worded in English and translated on their way to the window. */
  readonly refusals: readonly unknown[]
  /** What plain errors say. Only those of a step reach a person. */
  readonly plainErrors: readonly unknown[]
  /** What readers find wrong with a file or an answer. */
  readonly problems: readonly string[]
  /** What each name may stand for: constants, functions, the elements that a callback gets, and `.properties`. */
  readonly values: ReadonlyMap<string, readonly unknown[]>
  /** The names that other files can mean. */
  readonly outer: ReadonlySet<string | undefined>
  readonly imports: readonly string[]
  /** Everything that stands in it in quotes. */
  readonly written: readonly string[]
}

/** Stands in a text for what is filled in on the spot. */
export const GAP = '{…}'

const PLACE = /\{[\w…]+\}/
const PLACES = new RegExp(PLACE, 'g')
const OUTER_MARKS = /^[^\p{L}\d]+|[^\p{L}\d]+$/gu

type Node = { readonly type: string; readonly [part: string]: unknown }

type TextFunction = { readonly name: string; readonly argument: number; readonly refuses: boolean }

type EnglishTexts = {
  readonly translated: ReadonlySet<string>
  readonly refused: ReadonlySet<string>
  readonly thrown: ReadonlySet<string>
}

/** A name that a text is followed by. */
type Mention = {
  readonly name: string
  /** One of what it stands for is meant, not the thing itself. */
  readonly isOneOf: boolean
}

/** Which argument of a call is the key of the Hebrew words. */
const KEY_ARGUMENT = new Map([
  ['t', 0],
  ['tn', 2],
  ['sentence', 0],
  ['asSentence', 0],
  ['whyInHebrew', 0],
])

const REFUSAL_PARTS = new Map([
  ['message', /^\p{Lu}/u],
  ['forbidden', /^\p{Lu}/u],
  // It follows "could not".
  ['what', /^\p{Ll}/u],
])
/** What each refusal of a call to the online service means, by its status or code. */
const REFUSAL_TABLE = 'refusals'
/** "read the Post", which follows "could not". */
const ACTION = /^\p{Ll}+ /u
/** The application has no other classes. Each takes first what went wrong. */
const ERRORS = new Set(
  projectFiles('apps/desktop/src/**/*.ts').flatMap(
    file => readFileSync(join(ROOT, file), 'utf8').match(/(?<=class )\w+(?= extends)/g) ?? [],
  ),
)
/** Functions that take what is wrong, in sentences, and names of what holds it. */
const TAKES_PROBLEMS =
  /^(unreadable|addProblem|wrong|refused|checkedValue|needs|resultReaderOf|readEach|readList|toldAs)$/
const HOLDS_PROBLEMS = /(^p|P)roblems?$/

/** The parts of an expression that may be its value, or that hold the texts of a table, by the kind of node. */
const VALUE_PARTS: Readonly<Record<string, readonly string[]>> = {
  ConditionalExpression: ['consequent', 'alternate'],
  LogicalExpression: ['left', 'right'],
  TSAsExpression: ['expression'],
  TSSatisfiesExpression: ['expression'],
  TSNonNullExpression: ['expression'],
  ChainExpression: ['expression'],
  ParenthesizedExpression: ['expression'],
  ObjectExpression: ['properties'],
  ArrayExpression: ['elements'],
  Property: ['value'],
  SpreadElement: ['argument'],
  ArrowFunctionExpression: ['body'],
  FunctionDeclaration: ['body'],
  BlockStatement: ['body'],
  IfStatement: ['consequent', 'alternate'],
  SwitchStatement: ['cases'],
  SwitchCase: ['consequent'],
  ReturnStatement: ['argument'],
}

export function readSource(file: string, source: string): Source {
  const translated: unknown[] = []
  const textFunctions: TextFunction[] = []
  const calls = new Map<string, (readonly unknown[])[]>()
  const refusals: unknown[] = []
  const plainErrors: unknown[] = []
  const problems = new Set<string>()
  const values = new Map<string, unknown[]>()
  const imports: string[] = []
  const written: string[] = []
  const note = (name: string | undefined, value: unknown) => {
    if (HOLDS_PROBLEMS.test(name ?? '')) for (const text of textsIn(value)) problems.add(text)
    if (name) values.set(name, [...(values.get(name) ?? []), value])
  }

  const { program } = parseSync(file, source)
  walk(program, node => {
    written.push(...textOf(node))
    switch (node.type) {
      case 'ImportDeclaration':
        imports.push(...textOf(node.source))
        break
      case 'CallExpression': {
        const given = partsOf(node.arguments)
        const name = nameOf(node.callee)
        if (isTranslation(node)) translated.push(keyOf(node))
        else if (name === 'sentences') translated.push(...given.filter(isText))
        else if (name) calls.set(name, [...(calls.get(name) ?? []), given])
        if (TAKES_PROBLEMS.test(name ?? '') || HOLDS_PROBLEMS.test(nameOf(pickedFrom(node)) ?? '')) {
          for (const text of textsIn(given)) problems.add(text)
        }
        // In `LIST.map(entry => …)`, `entry` stands for what is in the list.
        for (const callback of given) {
          if (isNode(callback) && callback.type === 'ArrowFunctionExpression') {
            note(nameOf(partsOf(callback.params)[0]), node)
          }
        }
        break
      }
      case 'NewExpression':
        refusals.push(refusalOf(node))
        if (nameOf(node.callee) === 'Error') plainErrors.push(partsOf(node.arguments)[0])
        break
      case 'Property': {
        const form = REFUSAL_PARTS.get(nameOf(node.key) ?? '')
        if (nameOf(node.key) === REFUSAL_TABLE) refusals.push(node.value)
        if (textOf(node.value).some(text => form?.test(text))) refusals.push(node.value)
        // A window call in its table: what it does, then the checks of its arguments.
        const [action, check] = elementsOf(node.value)
        const isCall = isNode(check) && textOf(check).length === 0
        if (isCall && textOf(action).some(text => ACTION.test(text))) refusals.push(action)
        note(propertyName(node.key), node.value)
        break
      }
      case 'VariableDeclarator':
        note(nameOf(node.id), node.init)
        break
      case 'AssignmentPattern':
        note(nameOf(node.left), node.right)
        break
      case 'FunctionDeclaration':
        note(nameOf(node.id), node)
        textFunctions.push(...textFunctionsIn(node))
        break
      case 'ObjectPattern':
        for (const part of partsOf(node.properties)) {
          if (isNode(part)) note(nameOf(part.value), { type: 'MemberExpression', property: part.key })
        }
    }
  })
  const outer = new Set(program.body.flatMap(declaredNames))
  return {
    ...{ translated, textFunctions, calls, refusals, plainErrors, problems: [...problems] },
    ...{ values, outer, imports, written },
  }
}

/** Tells whether an English text is still said: its words stand in the sources, or make a form with others there. */
export function saidIn(sources: readonly Source[]): (text: string) => boolean {
  const written = new Set(sources.flatMap(source => source.written))
  const all = [...written].join('\n').toLowerCase()
  const forms = [...written].filter(form => PLACE.test(form) && /\p{L}{3}/u.test(form.replaceAll(PLACES, '')))
  const isWritten = (text: string) =>
    text.split(PLACES).every(words => all.includes(words.replace(OUTER_MARKS, '').toLowerCase()))
  // A place may be filled by another form: "Plans {the carousel of {3} pictures}: …".
  const isSaid = (text: string): boolean =>
    isWritten(text) || forms.some(form => fillingsOf(form, text)?.every(isSaid))
  return isSaid
}

/** What fills a form's places in a text; `undefined` when it is another form's. */
function fillingsOf(form: string, text: string): readonly string[] | undefined {
  const [first = '', ...rest] = form.split(PLACES)
  if (!text.startsWith(first)) return undefined
  const fillings: string[] = []
  let from = first.length
  for (const [place, words] of rest.entries()) {
    const to = place === rest.length - 1 ? text.length - words.length : text.indexOf(words, from + 1)
    if (to <= from || !text.startsWith(words, to)) return undefined
    fillings.push(text.slice(from, to))
    from = to + words.length
  }
  return fillings
}

/**
 * Every English text that a file has translated, and those that it refuses with. A text that is written elsewhere is
 * followed by name, through the file and what it imports; where a name stands for several things, the texts of them all
 * count.
 */
export function englishTexts(file: Source, imported: readonly Source[]): EnglishTexts {
  const handedOn = (refuses: boolean) =>
    [file, ...imported]
      .flatMap(({ textFunctions }) => textFunctions.filter(each => each.refuses === refuses))
      .flatMap(({ name, argument }) => file.calls.get(name)?.map(given => given[argument]) ?? [])
  return {
    translated: textsOf([...file.translated, ...handedOn(false)], file, imported),
    refused: textsOf([...file.refusals, ...handedOn(true)], file, imported),
    thrown: textsOf(file.plainErrors, file, imported),
  }
}

/** The texts that a file puts into fields of these names, for whoever reads the record to say. */
export function textsSent(
  file: Source,
  imported: readonly Source[],
  fields: readonly string[],
): ReadonlySet<string> {
  return textsOf(
    fields.flatMap(field => file.values.get(`.${field}`) ?? []),
    file,
    imported,
  )
}

/** What Checks word without `t`, which alone knows the Hebrew. */
export function textsWorded(file: Source, imported: readonly Source[]): ReadonlySet<string> {
  const worded = file.calls.get('worded') ?? []
  return textsOf(
    worded.map(([problem]) => problem),
    file,
    imported,
  )
}

function textsOf(values: readonly unknown[], file: Source, imported: readonly Source[]): ReadonlySet<string> {
  const texts = new Set<string>()
  const mentions: Mention[] = []
  for (const value of values) follow(value, false)
  // The list grows while it is gone through: a name may lead to yet another one.
  for (const { name, isOneOf } of mentions) {
    const meant = imported.filter(({ outer }) => name.startsWith('.') || outer.has(name))
    for (const { values } of [file, ...meant])
      for (const value of values.get(name) ?? []) follow(value, isOneOf)
  }
  return texts

  function follow(value: unknown, isOneOf: boolean): void {
    if (Array.isArray(value)) for (const part of value) follow(part, isOneOf)
    // A list itself is never translated, only one of its elements.
    if (!isNode(value) || isTranslation(value) || (value.type === 'ArrayExpression' && !isOneOf)) return
    for (const part of VALUE_PARTS[value.type] ?? []) follow(value[part], isOneOf)
    if (value.type === 'NewExpression') follow(mapValues(value), isOneOf)
    const text = textOf(value)
    for (const literal of text) if (/\p{L}/u.test(literal)) texts.add(literal)
    const name = text.length === 0 ? nameOf(value) : undefined
    if (name) mention({ name, isOneOf: isOneOf || pickedFrom(value) !== undefined })
  }

  function mention(found: Mention): void {
    const isKnown = mentions.some(({ name, isOneOf }) => name === found.name && isOneOf === found.isOneOf)
    if (!isKnown) mentions.push(found)
  }
}

/** The names that a statement of a file declares, exported or not. */
function declaredNames(statement: unknown): readonly (string | undefined)[] {
  if (!isNode(statement)) return []
  if (statement.type === 'ExportNamedDeclaration') return declaredNames(statement.declaration)
  const declared = statement.type === 'VariableDeclaration' ? partsOf(statement.declarations) : [statement]
  return declared.map(declaration => (isNode(declaration) ? nameOf(declaration.id) : undefined))
}

/** What a `new Map([[key, value], …])` holds. */
function mapValues(made: Node): readonly unknown[] {
  if (nameOf(made.callee) !== 'Map') return []
  const [pairs] = partsOf(made.arguments)
  return elementsOf(pairs).flatMap(pair => elementsOf(pair).slice(1))
}

function elementsOf(list: unknown): readonly unknown[] {
  return isNode(list) ? partsOf(list.elements) : []
}

function textFunctionsIn(node: Node): readonly TextFunction[] {
  const name = nameOf(node.id) ?? ''
  const translated = new Set<string | undefined>()
  const refusedWith = new Set<string | undefined>()
  walk(node.body, inner => {
    if (isTranslation(inner)) translated.add(nameOf(keyOf(inner)))
    for (const part of refusalParts(inner)) refusedWith.add(nameOf(part))
  })
  return partsOf(node.params).flatMap((parameter, argument) => {
    const given = isNode(parameter) && parameter.type === 'AssignmentPattern' ? parameter.left : parameter
    const parameterName = nameOf(given)
    if (!parameterName) return []
    const refuses = !translated.has(parameterName)
    return refuses && !refusedWith.has(parameterName) ? [] : [{ name, argument, refuses }]
  })
}

/** What a refusal is worded with: a sentence, or what fills it on the spot. */
function refusalParts(node: Node): readonly unknown[] {
  const words = refusalOf(node)
  return isNode(words) && words.type === 'TemplateLiteral' ? partsOf(words.expressions) : [words]
}

function refusalOf(node: Node): unknown {
  const name = nameOf(node.callee) ?? ''
  if (node.type === 'NewExpression' && ERRORS.has(name)) return partsOf(node.arguments)[0]
  return node.type === 'Property' && REFUSAL_PARTS.has(nameOf(node.key) ?? '') ? node.value : undefined
}

function keyOf(call: Node): unknown {
  const key = partsOf(call.arguments)[KEY_ARGUMENT.get(nameOf(call.callee) ?? '') ?? 0]
  // Hebrew has no capitals, so that one translation serves both.
  const isCapitalised = isNode(key) && key.type === 'CallExpression' && nameOf(key.callee) === 'capitalised'
  return isCapitalised ? partsOf(key.arguments)[0] : key
}

function isTranslation(node: Node): boolean {
  return node.type === 'CallExpression' && KEY_ARGUMENT.has(nameOf(node.callee) ?? '')
}

/** The name of what an expression stands for: `label` of `row.label`, `WORDS` of `WORDS[kind]` and `WORDS.find(…)`. */
function nameOf(node: unknown): string | undefined {
  if (!isNode(node)) return undefined
  if (typeof node.name === 'string') return node.name
  if (node.type === 'MemberExpression' && !node.computed) return propertyName(node.property)
  return nameOf(pickedFrom(node) ?? (node.type === 'CallExpression' ? node.callee : undefined))
}

/** The list or table of `WORDS[kind]`, `WORDS.find(…)` and `ownValue(WORDS, kind)`. */
function pickedFrom(node: Node): unknown {
  if (node.type === 'MemberExpression' && node.computed) return node.object
  if (node.type !== 'CallExpression' || !isNode(node.callee)) return undefined
  if (node.callee.type === 'MemberExpression') return node.callee.object
  return node.callee.name === 'ownValue' ? partsOf(node.arguments)[0] : undefined
}

/** Properties are told from variables of the same name. */
function propertyName(key: unknown): string | undefined {
  const name = nameOf(key)
  return name && `.${name}`
}

/** A literal's text. Where a template is filled on the spot, which no word table can know, the gap shows. */
function textOf(node: unknown): string[] {
  if (!isNode(node)) return []
  if (node.type === 'Literal' && typeof node.value === 'string') return [node.value]
  if (node.type !== 'TemplateLiteral') return []
  return [partsOf(node.quasis).map(cookedText).join(GAP)]
}

function cookedText(quasi: unknown): string {
  const value = isNode(quasi) ? quasi.value : undefined
  return typeof value === 'object' && value && 'cooked' in value ? String(value.cooked) : ''
}

/** All texts in a piece of code but those that are translated there. */
function textsIn(value: unknown): readonly string[] {
  if (Array.isArray(value)) return value.flatMap(textsIn)
  if (!isNode(value) || isTranslation(value)) return []
  return [...textOf(value), ...Object.values(value).flatMap(textsIn)]
}

function walk(value: unknown, see: (node: Node) => void): void {
  if (Array.isArray(value)) for (const part of value) walk(part, see)
  if (!isNode(value)) return
  see(value)
  for (const part of Object.values(value)) walk(part, see)
}

function partsOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : []
}

function isText(node: unknown): boolean {
  return textOf(node).length > 0
}

function isNode(value: unknown): value is Node {
  return typeof value === 'object' && value !== null && 'type' in value && typeof value.type === 'string'
}
