export const CLIP_POST_WAIT_HOURS = 24

/** What the online service writes into a Clip Post's Notifications, by which the bell knows them. */
export const CLIP_EXPIRED_LINE = `Nobody approved this Clip within ${CLIP_POST_WAIT_HOURS} hours, so it was let go.`
export const CLIP_NEEDS_APPROVAL_LINE = `A Clip Post waits ${CLIP_POST_WAIT_HOURS} hours for approval.`
