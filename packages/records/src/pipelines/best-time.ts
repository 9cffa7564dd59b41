/** How many Posts with numbers a Channel needs before it posts at its best hour. */
export const BEST_TIME_POSTS = 20
/** Until then, how far from the set time the hours lie that it tries. */
export const BEST_TIME_REACH_HOURS = 2

export const BEST_TIME_NOTE = `The times in the Slots are the times you set. Until a Channel has ${BEST_TIME_POSTS} Posts with numbers it tries hours within ${BEST_TIME_REACH_HOURS} hours of them, then it posts at its best hour. A Post gets its times when someone picks it up.`
