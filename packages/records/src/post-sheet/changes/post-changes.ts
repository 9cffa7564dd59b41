import type { CostWait } from '../../making/paid/cost-wait.ts'

/** The extra cost that a Maker says OK to. */
export type ExtraCost = Pick<CostWait, 'tool' | 'extra'>

/** The numbers of the pictures that a person saw, and of those they want, in order. */
export type PicturesChange = { readonly was: readonly number[]; readonly now: readonly number[] }

export type MusicEdit =
  | { readonly action: 'remove' | 'add' }
  | { readonly action: 'change'; readonly assetId: string; readonly version: number }

/** `added` is false when the Pipeline had the Lesson already. */
export type KeptNote = { readonly note: number; readonly added: boolean }
