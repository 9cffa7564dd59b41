import { parseSync } from 'vite'

/** A source file, as far as it matters to the texts that people read. */
export type Source = {
  /** What is handed to `t` or `tn`, or translated later on its way to the window. */
  readonly said: readonly unknown[]
  /** What each name may stand for: constants, functions, properties, and the elements that a callback hears. */
  readonly values: ReadonlyMap<string, readonly unknown[]>
  readonly imports: readonly string[]
}

/** Stands in a text for what is filled in on the spot. */
export const GAP = '{…}'

type Node = { readonly type: string; readonly [part: string]: unknown }

/** Which argument of a call is the key of the Hebrew words. */
const KEY_ARGUMENT = new Map([
  ['t', 0],
  ['tn', 2],
])

/** The main process words its refusals in English; they are put into the window's language on their way there. */
const SAID_ON_THE_WAY = new Map([
  ['message', /^\p{Lu}/u],
  ['forbidden', /^\p{Lu}/u],
  // It follows "could not".
  ['what', /^\p{Ll}/u],
])
const OWN_ERROR = /^(?!Type|Range|Syntax).+(Error|Failure)$/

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
  const said: unknown[] = []
  const values = new Map<string, unknown[]>()
  const imports: string[] = []
  const note = (named: unknown, value: unknown) => {
    const name = nameOf(named)
    if (name) values.set(name, [...(values.get(name) ?? []), value])
  }

  walk(parseSync(file, source).program, node => {
    switch (node.type) {
      case 'ImportDeclaration':
        imports.push(...textOf(node.source))
        break
      case 'CallExpression': {
        const given = partsOf(node.arguments)
        if (isSaying(node)) said.push(given[KEY_ARGUMENT.get(nameOf(node.callee) ?? '') ?? 0])
        // In `LIST.map(entry => …)`, `entry` stands for what is in the list.
        for (const callback of given) {
          if (isNode(callback) && callback.type === 'ArrowFunctionExpression') {
            note(partsOf(callback.params)[0], node)
          }
        }
        break
      }
      case 'NewExpression':
        if (OWN_ERROR.test(nameOf(node.callee) ?? '')) said.push(partsOf(node.arguments)[0])
        break
      case 'Property': {
        const form = SAID_ON_THE_WAY.get(nameOf(node.key) ?? '')
        if (form && textOf(node.value).some(text => form.test(text))) said.push(node.value)
        note(node.key, node.value)
        break
      }
      case 'VariableDeclarator':
        note(node.id, node.init)
        break
      case 'AssignmentPattern':
        note(node.left, node.right)
        break
      case 'FunctionDeclaration':
        note(node.id, node)
    }
  })
  return { said, values, imports }
}

/**
 * Every English text that a file says. A text that is not written where it is said is followed by name, through the
 * file and what it imports; where a name stands for several things, the texts of them all count.
 */
export function textsSaid(file: Source, imported: readonly Source[]): ReadonlySet<string> {
  const texts = new Set<string>()
  const names = new Set<string>()
  for (const value of file.said) follow(value)
  // The set grows while it is gone through: a name may lead to yet another one.
  for (const name of names) {
    for (const { values } of [file, ...imported]) for (const value of values.get(name) ?? []) follow(value)
  }
  return texts

  function follow(value: unknown): void {
    if (Array.isArray(value)) for (const part of value) follow(part)
    if (!isNode(value) || isSaying(value)) return
    for (const part of VALUE_PARTS[value.type] ?? []) follow(value[part])
    const text = textOf(value)
    for (const literal of text) if (/\p{L}/u.test(literal)) texts.add(literal)
    const name = text.length === 0 ? nameOf(value) : undefined
    if (name) names.add(name)
  }
}

function isSaying(node: Node): boolean {
  return node.type === 'CallExpression' && KEY_ARGUMENT.has(nameOf(node.callee) ?? '')
}

/** The name that says what an expression is: `label` of `row.label`, `WORDS` of `WORDS[kind]` and `WORDS.find(…)`. */
function nameOf(node: unknown): string | undefined {
  if (!isNode(node)) return undefined
  if (typeof node.name === 'string') return node.name
  if (node.type === 'MemberExpression') return nameOf(node.computed ? node.object : node.property)
  if (node.type !== 'CallExpression') return undefined
  const { callee } = node
  return nameOf(isNode(callee) && callee.type === 'MemberExpression' ? callee.object : callee)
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

function walk(value: unknown, see: (node: Node) => void): void {
  if (Array.isArray(value)) for (const part of value) walk(part, see)
  if (!isNode(value)) return
  see(value)
  for (const part of Object.values(value)) walk(part, see)
}

function partsOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : []
}

function isNode(value: unknown): value is Node {
  return typeof value === 'object' && value !== null && 'type' in value && typeof value.type === 'string'
}
