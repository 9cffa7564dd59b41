import '../src/runner/speech/hear-song.ts'
