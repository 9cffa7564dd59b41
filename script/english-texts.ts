import { parseSync } from 'vite'

/** A source file, as far as it matters to the texts that people read. */
export type Source = {
  /** What is handed to `t` or `tn`. */
  readonly said: readonly Node[]
  /** Refusals worded in English, which are translated later on their way to the window. */
  readonly refusals: readonly Node[]
  /** What each name stands for, and where it does. */
  readonly names: ReadonlyMap<string, readonly Meaning[]>
  /** What the properties of every object hold. */
  readonly properties: ReadonlyMap<string, readonly Node[]>
  /** What functions are called with. */
  readonly calls: ReadonlyMap<string, readonly (readonly Node[])[]>
  readonly imports: readonly string[]
}

/** Stands in a text for what is filled in on the spot. */
export const GAP = '{…}'

type Node = { readonly type: string; readonly [part: string]: unknown }
type Meaning = { readonly node: Node; readonly scope: Node }

/** A node and the file whose names it uses. */
type Place = { readonly node: Node; readonly file: Source }

/** Which argument of a call is the key of the Hebrew words. */
const KEY_ARGUMENT = new Map([
  ['t', 0],
  ['tn', 2],
])

/** The parts of a refusal, which are said apart from one another. */
const REFUSAL_PARTS = new Map([
  ['message', /^\p{Lu}/u],
  ['forbidden', /^\p{Lu}/u],
  // It follows "could not".
  ['what', /^\p{Ll}/u],
])
const OWN_ERROR = /^(?!Type|Range|Syntax).+(Error|Failure)$/

/** The parts of an expression that may be its value, by the kind of node. */
const VALUE_PARTS: Readonly<Record<string, readonly string[]>> = {
  ConditionalExpression: ['consequent', 'alternate'],
  LogicalExpression: ['left', 'right'],
  TSAsExpression: ['expression'],
  TSSatisfiesExpression: ['expression'],
  TSNonNullExpression: ['expression'],
  ChainExpression: ['expression'],
  ParenthesizedExpression: ['expression'],
  SpreadElement: ['argument'],
  BlockStatement: ['body'],
  IfStatement: ['consequent', 'alternate'],
  SwitchStatement: ['cases'],
  SwitchCase: ['consequent'],
  ReturnStatement: ['argument'],
}
const SCOPES = new Set(['Program', 'FunctionDeclaration', 'FunctionExpression', 'ArrowFunctionExpression'])

export function readSource(file: string, source: string): Source {
  const said: Node[] = []
  const refusals: Node[] = []
  const names = new Map<string, Meaning[]>()
  const properties = new Map<string, Node[]>()
  const calls = new Map<string, (readonly Node[])[]>()
  const imports: string[] = []

  const { program } = parseSync(file, source)
  walk(program, program, (node, scope) => {
    switch (node.type) {
      case 'ImportDeclaration':
        imports.push(...textsOf(node.source))
        break
      case 'CallExpression': {
        const name = nameOf(node.callee)
        const given = nodesIn(node.arguments)
        const key = given[KEY_ARGUMENT.get(name) ?? -1]
        if (key) said.push(key)
        add(calls, name, given)
        // In `LIST.map(entry => …)`, `entry` stands for what is in the list.
        const list = partOf(node.callee, 'object')
        for (const callback of list ? given : []) mean(nodesIn(callback.params)[0], itemOf(list), callback)
        break
      }
      case 'NewExpression':
        if (OWN_ERROR.test(nameOf(node.callee))) refusals.push(...nodesIn(node.arguments).slice(0, 1))
        break
      case 'Property': {
        const value = partOf(node, 'value')
        const form = REFUSAL_PARTS.get(nameOf(node.key))
        if (value && form && textsOf(value).some(text => form.test(text))) refusals.push(value)
        if (value) add(properties, nameOf(node.key), value)
        break
      }
      case 'ForOfStatement':
        for (const { id } of nodesIn(partOf(node, 'left')?.declarations)) {
          mean(id, itemOf(partOf(node, 'right')), scope)
        }
        break
      case 'VariableDeclarator':
        mean(node.id, partOf(node, 'init'), scope)
        break
      case 'FunctionDeclaration': {
        mean(node.id, node, scope)
        for (const [index, parameter] of nodesIn(node.params).entries()) {
          mean(parameter, { type: 'Given', to: nameOf(node.id), index }, node)
        }
      }
    }
  })
  return { said, refusals, names, properties, calls, imports }

  function mean(pattern: unknown, node: Node | undefined, scope: Node): void {
    if (!isNode(pattern) || !node) return
    if (pattern.type === 'Identifier') add(names, nameOf(pattern), { node, scope })
    if (pattern.type === 'AssignmentPattern') {
      mean(pattern.left, node, scope)
      mean(pattern.left, partOf(pattern, 'right'), scope)
    }
    for (const { key, value } of nodesIn(pattern.properties)) {
      mean(value, { type: 'MemberExpression', object: node, property: key }, scope)
    }
    for (const [index, element] of nodesIn(pattern.elements).entries()) {
      mean(element, { type: 'MemberExpression', object: node, index }, scope)
    }
  }
}
