type WithAction<Union, Action> = Union extends { readonly action: infer Own }
  ? Action extends Own
    ? Union
    : never
  : never

/** The members of a union by their `action`, which lets a table keyed by action be called without a cast. */
export type ByAction<Union extends { readonly action: string }> = {
  readonly [Action in Union['action']]: WithAction<Union, Action>
}
