import type { EndDateChange } from './end-date.ts'
import type { StateRule } from './pipeline-state.ts'

/** Nothing was changed online; `text` says why, in the window's language. */
export type Refused<Code extends string> = { readonly refused: Code; readonly text: string }
export type Changed<Rule extends string> = { readonly changed: EndDateChange } | Refused<Rule>
export type Deleted = { readonly deleted: true } | Refused<StateRule>
export type NamedPipeline = { readonly id: string; readonly name: string }
