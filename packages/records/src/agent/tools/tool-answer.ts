/** What the agent is given back from one tool call. A refusal is an answer; only a wrong call is an error. */
export type ToolAnswer = { readonly text: string; readonly isError: boolean }
