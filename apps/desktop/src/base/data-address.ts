/** The window loads nothing from the online service, so small pictures reach it inside their address. */
export function dataAddress(type: string, bytes: Uint8Array): string {
  return `data:${type};base64,${Buffer.from(bytes).toString('base64')}`
}
