export const BUILD_WAIT_WHYS = ['post_due', 'plan_nearly_used', 'plan_out'] as const

/** Why a Build waits for its turn, and until when if that is known. */
export type BuildWait = { readonly why: (typeof BUILD_WAIT_WHYS)[number]; readonly until?: string }
