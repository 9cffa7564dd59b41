/** Writes small ONNX models, so that the real runtime has something to run. Field numbers are onnx.proto's. */

export const FLOAT = 1
export const INT64 = 7

/** A named length may be any. */
type Port = readonly [name: string, type: number, shape: readonly (number | string)[]]
type Attributes = Readonly<Record<string, number | readonly number[]>>

export type Graph = ReturnType<typeof createGraph>

const OPSET = 11

/**
 * Collects the encoded fields of one graph in parts, in the order of the calls. An operator takes
 * names that earlier calls returned, so nodes end up after those they depend on, as ONNX requires.
 */
export function createGraph(inputs: readonly Port[]) {
  const parts = inputs.map(input => field(11, port(input)))
  let values = 0

  function constant(type: number, data: ArrayBufferView, shape: readonly number[]): string {
    const name = `v${values++}`
    // Takes the whole underlying buffer, so data must not be a view of a part of a larger one. The
    // arrays made by floats and wholes own theirs.
    const raw = Buffer.from(data.buffer)
    parts.push(
      field(5, [...shape.map(length => field(1, length)), field(2, type), field(8, name), field(9, [raw])]),
    )
    return name
  }

  /** Adds an operator and returns the name of its result. A number among its inputs becomes a constant. */
  function op(
    type: string,
    from: readonly (string | number)[],
    attributes: Attributes = {},
    name = `v${values++}`,
  ) {
    // The empty shape makes the number a scalar, where floats would by default make a list of one.
    const names = from.map(input => (typeof input === 'number' ? floats([input], []) : input))
    const settings = Object.entries(attributes).map(([key, value]) => field(5, attribute(key, value)))
    parts.push(
      field(1, [...names.map(input => field(1, input)), field(2, name), field(4, type), ...settings]),
    )
    return name
  }

  function floats(numbers: readonly number[], shape: readonly number[] = [numbers.length]): string {
    return constant(FLOAT, Float32Array.from(numbers), shape)
  }

  return {
    op,
    floats,
    wholes: (...numbers: number[]) => constant(INT64, BigInt64Array.from(numbers, BigInt), [numbers.length]),
    /** The model's file, with the values that are its outputs by their names. */
    model(outputs: Readonly<Record<string, string>>): Buffer {
      for (const [name, value] of Object.entries(outputs)) {
        // Values are called v0, v1 and so on, so an Identity gives the result its public name.
        // This adds to parts, so call model once, after the last operator.
        op('Identity', [value], {}, name)
        parts.push(field(12, [field(1, name), field(2, [field(1, [field(1, FLOAT)])])]))
      }
      return Buffer.concat([
        field(1, 7),
        field(8, [field(2, OPSET)]),
        field(7, [field(2, 'stand-in'), ...parts]),
      ])
    },
  }
}

function port([name, type, shape]: Port): Buffer[] {
  // A fixed length goes in field 1 as a number, a named one in field 2 as text.
  const lengths = shape.map(length => field(1, [field(typeof length === 'number' ? 1 : 2, length)]))
  return [field(1, name), field(2, [field(1, [field(1, type), field(2, lengths)])])]
}

/**
 * Field 20 tells the kind of value: 2 for one whole number, 7 for a list of them. Fractions and
 * negative numbers cannot be written this way.
 */
function attribute(name: string, value: Attributes[string]): Buffer[] {
  return typeof value === 'number'
    ? [field(1, name), field(3, value), field(20, 2)]
    : [field(1, name), ...value.map(one => field(8, one)), field(20, 7)]
}

/**
 * The key is the field number times 8, plus 2 when a byte length follows. So field(8, 'v0') starts
 * with 66 and 2, then the two letters; field(20, 7) is 160, 1, 7.
 */
function field(number: number, value: number | string | readonly Buffer[]): Buffer {
  if (typeof value === 'number') return Buffer.from([...varint(number * 8), ...varint(value)])
  const bytes = typeof value === 'string' ? Buffer.from(value) : Buffer.concat(value)
  return Buffer.concat([Buffer.from([...varint(number * 8 + 2), ...varint(bytes.length)]), bytes])
}

/**
 * Seven bits to a byte, lowest first, with 128 added while more follow: 300 gives 172, 2. The
 * value must be whole and not negative.
 */
function varint(value: number): number[] {
  return value < 128 ? [value] : [(value % 128) + 128, ...varint(Math.floor(value / 128))]
}
