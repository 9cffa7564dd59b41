/** What tells a step's type: its fields as the Recipe reader has held them to their shape. */
export type StepFields = {
  readonly kind: string
  readonly tool?: unknown
  readonly settings: Readonly<Record<string, unknown>>
  readonly prompt?: unknown
  /** Only paths inside the folders of earlier steps. */
  readonly reads: readonly string[]
  readonly writes?: unknown
}
