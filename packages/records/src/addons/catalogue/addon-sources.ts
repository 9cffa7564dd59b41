/** The files of earshot's code, but for the one that is empty. */
export const EARSHOT_SOURCE = filesIn({
  'earshot/': `
    __init__.py __main__.py _callable.py api.py audio.py cli.py compare.py config.py critique.py
    describe.py doctor.py features.py gallery.py llm.py match.py mcp_server.py profile.py realness.py
    report.py search.py sheet.py timeline.py video.py vocab.py`,
  'earshot/data/': 'launch_profile.json realness_model.json vocab.json vocab_stats.json',
  'earshot/forge/': `
    __init__.py bank.py critic.py dsp.py fx.py kit.py knobs.py polish.py refsets.py schema.py search.py
    sfx.py tone.py viz.py`,
  'earshot/forge/bank/': 'fit.json forge04.json forge_v2.json pluck.json',
  'earshot/forge/fit/': `
    __init__.py auto.py codegen.py gesture.py modal.py quality.py sines.py space.py spectral.py`,
  'earshot/forge/kits/': 'calm.json crisp.json launch.json minimal.json',
  'earshot/forge/recipes/': `
    __init__.py _tonal.py brightswish.py burstglitch.py click.py cuthit.py darkriser.py downlifter.py
    drip.py glitch.py hover.py impact.py keypress.py knock.py mallet.py notify.py pluck.py pop.py
    popin.py revcymbal.py riser.py shimmer.py shutter.py sting.py subdrop.py swipe.py swish.py thump.py
    toggle.py typing.py ui_pop.py whoosh.py zip.py`,
  'earshot/forge/seeds/': `
    click.json downlifter.json glitch.json hover.json impact.json keypress.json notify.json pop.json
    popin.json riser.json shimmer.json sting.json subdrop.json swipe.json swish.json toggle.json
    typing.json whoosh.json zip.json`,
  'earshot/models/': 'ast.py clap.py hub.py',
})

/** The files of the code that times lyrics: Whisper's, then those of stable-ts. */
export const LYRIC_TIMING_SOURCE = filesIn({
  'whisper/': `
    __init__.py __main__.py audio.py decoding.py model.py timing.py tokenizer.py transcribe.py
    triton_ops.py utils.py version.py`,
  'whisper/assets/': 'gpt2.tiktoken mel_filters.npz multilingual.tiktoken',
  'whisper/normalizers/': '__init__.py basic.py english.json english.py',
  'stable_whisper/': `
    __init__.py __main__.py _version.py alignment.py decode.py default.py options.py quantization.py
    result.py text_output.py timing.py utils.py video_output.py whisper_compatibility.py`,
  'stable_whisper/audio/': '__init__.py demucs.py dfnet.py noisereduce.py output.py utils.py',
  'stable_whisper/non_whisper/': '__init__.py alignment.py refinement.py transcribe.py',
  'stable_whisper/stabilization/': '__init__.py nonvad.py silero_vad.py utils.py',
  'stable_whisper/whisper_word_level/': `
    __init__.py cli.py faster_whisper.py hf_whisper.py mlx_whisper.py original_whisper.py`,
})

/** The paths of the files that are named folder by folder. */
function filesIn(folders: Readonly<Record<string, string>>): readonly string[] {
  // Folder keys must end in a slash, because each name is glued straight onto its folder:
  // 'earshot/models/' with 'ast.py clap.py hub.py' gives 'earshot/models/ast.py' and two more. The
  // trim matters for the lists that begin on a new line: without it the split would yield an empty
  // first name, and the bare folder would pass for a file. Splitting on runs of whitespace lets a
  // list wrap over several lines, but a file name with a space in it would become two paths. The
  // constants above call this while the module loads, which works because a function declaration
  // is hoisted; a const arrow function here would throw.
  return Object.entries(folders).flatMap(([folder, names]) =>
    names
      .trim()
      .split(/\s+/)
      .map(name => folder + name),
  )
}
