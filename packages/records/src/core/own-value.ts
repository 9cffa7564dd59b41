/** Looks up an untrusted key among a table's own properties, so that "constructor" finds nothing. */
export function ownValue<Value>(
  values: Readonly<Record<string, Value>> | undefined,
  key: string,
): Value | undefined {
  return values && Object.hasOwn(values, key) ? values[key] : undefined
}
