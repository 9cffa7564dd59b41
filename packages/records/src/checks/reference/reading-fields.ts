/**
 * What an AI is asked about a liked video, field by field of its answer. Where an instruction offers words, they are
 * exactly those that the answer's schema takes.
 */
export const READING_FIELDS = {
  picture:
    'what the picture mostly is: talking (a person talking straight to the camera), filmed (filmed scenes or people, no one talking to the camera), drawn (drawn, painted, 3D or made pictures), photos (still photos one after another), words (mostly words on a plain or moving background), screen (a recording of a phone or computer screen)',
  popups:
    'true when pictures, app windows or screens pop up over or beside the main picture for a moment; false when not',
  wordsShown:
    "true when any of the pictures shows words (letters set on the picture: a caption, a title, a quote, lyrics); false when none does. Ignore app buttons, a platform's own text, usernames, logos and watermarks: they are not part of the style.",
  sit: 'where the lines of words sit on the picture, the place they sit in most first, at most 3: top (the top fifth), upper (the upper third), middle (the middle), lower (the lower third)',
  size: "how big the letters are against the width of the picture: small (a caption's), standard, big (a few words fill most of the width)",
  look: 'how the letters are set: plain (just the letters), shadow (a soft shadow), outline (outlined), box (on a coloured box)',
  font: 'the kind of letter: bold (heavy, round or geometric sans), condensed (tall and narrow), serif, script (joined, brush or pen), hand (hand drawn), fun (playful, decorative or rounded display)',
  arrive:
    'how a line comes on, from the stills under a second apart (compare them: a line that has more words in a later one, or a few words swapped for the next few, comes on word by word): cut (the whole line is just there and stays the same), rise (word by word, rising), slam (the whole line at once, with a hit), type (typed out letter by letter, or word by word or a few words at a time, as spoken captions often are), sweep (slides across), fade (fades in). When the stills cannot tell, cut',
  line: "the kind of line: quote (a saying, a thought), lyrics (a song's words, line by line), speech (what a person on screen says, as captions), headline (a short hook or title), list (steps, tips or items, one after another), story (a tale told a line or two at a time)",
  sound:
    'the kind of sound the video most likely has, from what is on screen: music (a song or a beat under it), voice (a person talking or a voice-over), voice_and_music (both)',
  colours:
    "up to 3 colours that the words and the picture are mostly set in, as #rrggbb in lower case, the most used first. Leave out any colour that belongs only to a logo, a watermark or an app's buttons",
} as const
