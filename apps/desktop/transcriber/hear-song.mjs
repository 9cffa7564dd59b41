import '../src/steps/speech/hear-song.ts'
