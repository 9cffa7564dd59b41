// Vellora ships no music: these are FFmpeg sources that synthesize it.

/** Vellora's own beat: a kick on every beat, a hat between them, and a chord that changes with the bar. */
export function pulseSource(bpm: number, seconds: number): string {
  const beats = (count: number) => ((count * 60) / bpm).toFixed(5)
  const sinceBeat = `mod(t,${beats(1)})`
  const sinceOffBeat = `mod(t+${beats(0.5)},${beats(1)})`
  const kick = `0.9*sin(2*PI*(48+90*exp(-${sinceBeat}*28))*${sinceBeat})*exp(-${sinceBeat}*7)`
  const hat = `0.12*(random(0)*2-1)*exp(-${sinceOffBeat}*70)`
  return source(`${kick}+${hat}+0.07*${chords(bars => beats(4 * bars))}`, seconds)
}

/** A soft pad without a beat, to lie under a voice. */
export function bedSource(seconds: number): string {
  const swell = '(0.75+0.25*sin(2*PI*t/4))'
  return source(`0.12*${swell}*${chords(bars => String(4 * bars))}`, seconds)
}

/** Minor chords on A, F, C and G, one for each bar. `endOf` writes the time at which so many bars end. */
function chords(endOf: (bars: number) => string): string {
  const within = (bars: number) => `lt(mod(t,${endOf(4)}),${endOf(bars)})`
  const root = `if(${within(1)},110,if(${within(2)},87.31,if(${within(3)},130.81,98)))`
  return `(sin(2*PI*${root}*t)+0.6*sin(2*PI*${root}*1.2*t)+0.5*sin(2*PI*${root}*1.5*t))`
}

function source(expression: string, seconds: number): string {
  return `aevalsrc=exprs='${expression}':s=44100:d=${seconds}`
}
