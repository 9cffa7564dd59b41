/** What must be none after every round. */
export const HARM = {
  paidTwice: 'orders paid twice',
  creditsMissing: 'Posts with spent credits missing from the journal',
  journalsUnreadable: 'journals that do not read',
  processesLeft: 'processes left running',
  madeTwice: 'finished steps made again',
  neverEnded: 'Posts that never ended',
  handedInWrong: 'Posts whose handed-in files differ from the made ones',
  handedInTwice: 'Posts handed in twice',
  lostOnline: 'Posts that the online service lost',
  mixedUp: 'Posts that another computer would carry on with files of two makings',
  worksLost: 'things that the online service answered as done and lost',
  staysFull: 'times the online service took nothing more although its disk had room again',
} as const

/** What the makings went through. */
export const SUFFERED = {
  starts: 'makings started',
  kills: 'killed',
  makingKills: "times the application's making process was killed",
  mainKills: "times the application's main process was killed",
  journalsDamaged: 'journals cut in half between two starts',
  momentsMissed: 'moments for such a kill that passed unnoticed',
  fullDisks: 'times the disk was full',
  faults: 'answers of paid tools lost, late, doubled or wrong',
  timesAway: 'times the paid tools were away',
  outages: 'times the online service was killed, ended, held up or without room',
  callsLost: 'calls to the online service lost on the way there or back',
  sales: 'things sold',
  repeatedByMember: "unanswered orders at ElevenLabs repeated on the Member's word",
  helped: 'times a Post failed or waited for its Maker',
  fullServiceDisks: "times the online service's disk was full",
  worksDone: 'things that people did on it meanwhile',
  worksRefused: 'things that it refused for want of room',
} as const

/**
 * Its keys come from both tables, so a name added to HARM or SUFFERED does not type-check until
 * NO_FIGURES has a zero for it too.
 */
export type TortureFigures = Record<keyof typeof HARM | keyof typeof SUFFERED, number>

/**
 * To be spread into a new object before anything is counted: `torture` does so once for the total
 * and once for each round. A key left out would turn the total into NaN, since a round's figures
 * are added key by key.
 */
export const NO_FIGURES: Readonly<TortureFigures> = {
  paidTwice: 0,
  creditsMissing: 0,
  journalsUnreadable: 0,
  processesLeft: 0,
  madeTwice: 0,
  neverEnded: 0,
  handedInWrong: 0,
  handedInTwice: 0,
  lostOnline: 0,
  mixedUp: 0,
  worksLost: 0,
  staysFull: 0,
  starts: 0,
  kills: 0,
  makingKills: 0,
  mainKills: 0,
  journalsDamaged: 0,
  momentsMissed: 0,
  fullDisks: 0,
  faults: 0,
  timesAway: 0,
  outages: 0,
  callsLost: 0,
  sales: 0,
  repeatedByMember: 0,
  helped: 0,
  fullServiceDisks: 0,
  worksDone: 0,
  worksRefused: 0,
}

/**
 * Keeps the literal type of the keys, which `Object.keys` would widen to string, so the result can
 * index figures without a cast. Names come in the order in which the record was written, and that
 * is the order in which a round's harms are logged. The loop also visits inherited enumerable
 * keys, so it is meant for plain object literals like the ones above.
 */
export function namesOf<Name extends string>(record: Readonly<Record<Name, unknown>>): readonly Name[] {
  const names: Name[] = []
  for (const name in record) names.push(name)
  return names
}
