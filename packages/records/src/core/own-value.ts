/** What a table holds under a text from outside, which may be the name of something that every object has. */
export function ownValue<Value>(
  values: Readonly<Record<string, Value>> | undefined,
  key: string,
): Value | undefined {
  return values && Object.hasOwn(values, key) ? values[key] : undefined
}
