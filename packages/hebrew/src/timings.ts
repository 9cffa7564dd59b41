import type { WordTable } from '@vellora/records/core/words.ts'

/** What can be wrong with the times of words and beats. */
export const HEBREW_TIMINGS: WordTable = {
  'The beat is not an object.': 'הקצב אינו אובייקט.',
  'The beat has no tempo.': 'לקצב חסר הטמפו.',
  "The beat's seconds are not a rising list of at least two numbers.":
    'השניות של הקצב אינן רשימה עולה של שני מספרים לפחות.',
  'The beat\'s source {given} is not "track" or "pulse".':
    'המקור של הקצב הוא {given}, והוא צריך להיות ״track״ או ״pulse״.',
  'The narration has no words to line the transcript up with.': 'בקריינות אין מילים להשוות אליהן את התמלול.',
  "Only {count} of the narration's {all} words are in the transcript ({percent}%, at least {least}% are needed): the voice does not say this narration.":
    'רק {count} מתוך {all} המילים של הקריינות נמצאות בתמלול ({percent}%, וצריך לפחות {least}%): הקול לא אומר את הקריינות הזאת.',
  'needs {key}.model, the transcriber\'s model, such as "small.en" (it has {given}).':
    'ב-{key}.model צריך להיות המודל של המתמלל, כמו ״small.en״ (עכשיו: {given}).',
  'has {key}.language {given}, which is not a language code such as "en".':
    '{key}.language הוא {given}, והוא צריך להיות קוד של שפה, כמו ״en״.',
  'The word timings are not a list of words.': 'תזמון המילים אינו רשימה של מילים.',
  'The transcript is not a list of words.': 'התמלול אינו רשימה של מילים.',
  'The transcript has no words in it, so there is nothing to time the captions by.':
    'בתמלול אין מילים, ולכן אין לפי מה לתזמן את הכתוביות.',
  'There are no words to compare with the voice.': 'אין מילים להשוות לקול.',
  'The last word ends at {end} but the voice ends at {length}: these words are not of this voice.':
    'המילה האחרונה נגמרת ב-\u2066{end}\u2069 והקול נגמר ב-\u2066{length}\u2069: המילים האלה לא שייכות לקול הזה.',
  'The words stop at {end} but the voice runs to {length}: the transcript is missing the end of the narration.':
    'המילים נגמרות ב-\u2066{end}\u2069 והקול נמשך עד \u2066{length}\u2069: בתמלול חסר הסוף של הקריינות.',
  'Word {number} {why}': 'מילה {number}: {why}',
  'is not { "word": text, "start": seconds, "end": seconds }.':
    'היא אינה \u2066{ "word": text, "start": seconds, "end": seconds }\u2069.',
  '({word}) ends at {end} s, before it starts at {start} s.':
    '({word}) הסיום ({end} שניות) הוא לפני ההתחלה ({start} שניות).',
  '({word}) starts at {start} s, before the voice does.':
    '({word}) היא מתחילה אחרי {start} שניות, לפני הקול.',
  '({word}) starts at {start} s, before the word before it.':
    '({word}) היא מתחילה אחרי {start} שניות, לפני המילה שלפניה.',
}
