/**
 * Holds the texts for a reel's voice and music, exported as file contents by path. The music
 * prompt has two places, {lane} and {mood}, and the two tables offer the phrases that fit them.
 */
const MUSIC_PROMPT = `An instrumental bed under a narrator's voice in a short storybook film. {lane}. The mood: {mood}. One simple theme that begins softly at once, opens a little in the middle and comes to rest. It leaves room for the voice: few notes in the middle range, no sharp attacks, no heavy drums, no sudden changes of loudness. No singing, no choir, no speech and no sound effects.`

/**
 * Each phrase follows "The mood: " and the prompt adds the full stop, so it starts in lower case
 * and ends without one.
 */
const MOODS = {
  quiet: 'quiet and close, long notes with air between them, about 60 beats a minute',
  hopeful: 'hopeful, a melody that keeps rising a little, light and warm, about 76 beats a minute',
  sober: 'sober and honest, a minor key without drama, low strings, about 64 beats a minute',
  warm: 'warm and tender, a major key with soft harmonies, like an evening with friends, about 70 beats a minute',
  resolute: 'resolute, a steady pulse that gathers strength without getting loud, about 84 beats a minute',
}

/**
 * A phrase here is a sentence of its own in the prompt, hence the capital; the full stop again
 * comes from the prompt.
 */
const LANES = {
  wanderer: 'Felt piano and a softly picked acoustic guitar, with a faint warm synthesizer behind them',
  forest: 'Wooden flute, harp and low strings, as if played outdoors',
  proof: 'A plain piano pattern with cello and muted percussion, clear and forward-moving',
  classic:
    'A small parlour group of the 1920s: upright piano, clarinet and violin, slightly worn like an old record',
}

export const SOUND_SAMPLES = {
  'voice/model-id.txt': 'eleven_multilingual_v2\n',
  'music/prompt.txt': MUSIC_PROMPT,
  'music/moods.json': JSON.stringify(MOODS),
  'music/lanes.json': JSON.stringify(LANES),
}
