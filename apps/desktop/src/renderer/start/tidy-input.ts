import type { ChangeEvent } from 'react'
import { tidyTypedUsername } from './sign-in-words.ts'

/** Tidies a username field while the person types, and leaves the caret where they are typing. */
export function tidyInput({ currentTarget: input }: ChangeEvent<HTMLInputElement>): string {
  const tidy = tidyTypedUsername(input.value)
  if (tidy !== input.value) {
    const caret = tidyTypedUsername(input.value.slice(0, input.selectionStart ?? undefined)).length
    input.value = tidy
    input.setSelectionRange(caret, caret)
  }
  return tidy
}
