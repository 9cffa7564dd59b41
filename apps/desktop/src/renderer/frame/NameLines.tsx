import './NameLines.css'

/** A name over a smaller line. Too long, each is cut where it ends in its own direction. */
export function NameLines({ name, note }: { readonly name: string; readonly note: string }) {
  return (
    <span className="name-lines">
      <span dir="auto" title={name}>
        {name}
      </span>{' '}
      <small dir="auto">{note}</small>
    </span>
  )
}
