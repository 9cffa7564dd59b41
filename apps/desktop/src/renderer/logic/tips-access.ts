import type { MemberAccess } from '@vellora/records/people/page.ts'

export const TIPS_ACCESS = 'editor' satisfies MemberAccess
