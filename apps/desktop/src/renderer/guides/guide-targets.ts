/** The attributes that mark an element as the target of a guide's step. */
export function guideTarget(key: string): { readonly 'data-guide': string } {
  return { 'data-guide': key }
}
