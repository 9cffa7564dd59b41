/** The longest reason of a making that failed. */
export const FAILURE_WHY_MAX = 600
