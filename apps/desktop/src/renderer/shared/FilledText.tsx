import { Fragment, type ReactNode } from 'react'

/** A translated text with links or other elements in its `{places}`. */
export function FilledText({ text, places }: { text: string; places: Readonly<Record<string, ReactNode>> }) {
  const pieces = text.split(/\{(\w+)\}/)
  // Every second piece is the name of a place.
  return pieces.map((piece, index) =>
    index % 2 === 0 ? piece : <Fragment key={piece}>{places[piece]}</Fragment>,
  )
}
