/** How far a face's line reaches above and below the letters' foot, in em. */
type LineHeight = { readonly up: number; readonly down: number }

/**
 * libass fits a face's whole line into a caption's size, and most faces declare lines far taller than their letters.
 * The captions' sizes are meant for lines that hold the letters closely.
 */
const USUAL: LineHeight = { up: 0.85, down: 0.25 }

const TALLER: Readonly<Record<string, LineHeight>> = {
  Anton: { up: 0.95, down: 0.25 },
  'Fjalla One': { up: 0.95, down: 0.25 },
  'Great Vibes': { up: 0.85, down: 0.35 },
  'Gveret Levin': { up: 0.85, down: 0.4 },
  Pacifico: { up: 0.95, down: 0.45 },
  'Playpen Sans Hebrew': { up: 0.85, down: 0.3 },
  'Rock Salt': { up: 1.15, down: 0.3 },
  Satisfy: { up: 0.75, down: 0.5 },
  'Shadows Into Light': { up: 0.9, down: 0.45 },
}

const FIELD = { unitsPerEm: 18, winAscent: 74, winDescent: 76 }

/** Writes a face's line height into its "OS/2" table, where libass reads it. */
export function setLineHeight(
  family: string,
  { os2, head }: { readonly os2: Buffer; readonly head: Buffer },
): void {
  const { up, down } = TALLER[family] ?? USUAL
  const unitsPerEm = head.readUInt16BE(FIELD.unitsPerEm)
  os2.writeUInt16BE(Math.round(up * unitsPerEm), FIELD.winAscent)
  os2.writeUInt16BE(Math.round(down * unitsPerEm), FIELD.winDescent)
}
