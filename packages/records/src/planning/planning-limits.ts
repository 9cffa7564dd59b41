/** The rounds of questions of a planning chat, and the questions of its own round. */
export const PLANNING_ROUNDS_MAX = 1
export const PLANNING_QUESTIONS_MAX = 1
/** The most rounds of any chat, and the most questions of any round. */
export const KEPT_ROUNDS_MAX = 3
/** The answers to tap under a question. */
export const PLANNING_SUGGESTIONS_MAX = 3
export const PLANNING_PROPOSALS_MAX = 3

/** The lengths that the AI is asked to keep to; a longer question or answer is still good. */
export const PLANNING_ASK_MAX = 200
export const PLANNING_SUGGESTION_MAX = 120

/** The most characters of the lines on a proposal card. */
export const PROPOSAL_LINE_MAX = 200
export const PROPOSAL_SAMPLE_MAX = 60
export const PROPOSAL_BRIEF_MAX = 500
/** The most Library Folders that a card links. */
export const CARD_FOLDERS_MAX = 10
