type Argument = string | number | readonly string[]

/**
 * A program's arguments, written as on a command line: argv`-y -af ${filter}`. Only the literal text is split at white
 * space, so a value never turns into several arguments. A list is spread.
 */
export function argv(literals: TemplateStringsArray, ...values: readonly Argument[]): string[] {
  const args: string[] = []
  let isInArgument = false

  function append(text: string) {
    args.push(isInArgument ? `${args.pop()}${text}` : text)
    isInArgument = true
  }

  for (const [index, literal] of literals.entries()) {
    for (const [piece] of literal.matchAll(/\s+|\S+/g)) {
      if (piece.trim() === '') isInArgument = false
      else append(piece)
    }
    const value = values[index]
    if (typeof value === 'object') args.push(...value)
    else if (value !== undefined) append(String(value))
  }
  return args
}
