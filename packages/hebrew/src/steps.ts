import type { WordTable } from '@vellora/records/core/words.ts'

/** What can be wrong with the steps of a Recipe. One line serves the steps that say it alike. */
export const HEBREW_STEPS: WordTable = {
  'needs settings.action "{action}" to {purpose} (it has {given}).':
    'ב-settings.action צריך להיות ״{action}״ (עכשיו: {given}).',
  'needs settings.action "{action}", the action that {purpose} (it has {given}).':
    'ב-settings.action צריך להיות ״{action}״ (עכשיו: {given}).',
  'has the setting "{key}", which {step} does not have (only {known}).':
    'יש כאן הגדרה ״{key}״, שהשלב הזה לא מכיר (רק {known}).',
  'has the setting "{key}", which {step} do not have (only {known}).':
    'יש כאן הגדרה ״{key}״, שהשלב הזה לא מכיר (רק {known}).',
  'has the setting "{key}", which {step} does not take (only {known}).':
    'יש כאן הגדרה ״{key}״, שהשלב הזה לא מכיר (רק {known}).',
  'has the setting "{name}", which {step} does not take (only {known} and {key}).':
    'יש כאן הגדרה ״{name}״, שהשלב הזה לא מכיר (רק {known} ו-{key}).',
  'has the input "{key}", which {step} does not have (only {known}).':
    'יש כאן קובץ ״{key}״, שהשלב הזה לא קורא (רק {known}).',
  "needs inputs in its settings: which of its reads is the pictures and the words (and the Checks' report, when the Post has one).":
    'חסר inputs בהגדרות: איזה מהקבצים שהשלב קורא הוא התמונות ואיזה המילים (וגם הדוח של הבדיקות, אם יש).',
  'needs inputs in its settings: which of its reads is the report, video, cover, words (and the plates, when the Post has them).':
    'חסר inputs בהגדרות: איזה מהקבצים שהשלב קורא הוא הדוח, הסרטון, תמונת השער והמילים (וגם התמונות המצוירות, אם יש).',
  'needs inputs in its settings: which of its reads is the {known}.':
    'חסר inputs בהגדרות: איזה מהקבצים שהשלב קורא הוא כל אחד מאלה: {known}.',
  missing: 'חסר',
  'has {file} missing or not an object.': '{file} חסר, או שאינו אובייקט.',

  // What a step reads and writes
  'reads exactly one file, {file}, and it reads {count}.':
    'השלב צריך לקרוא קובץ אחד בדיוק, והוא קורא {count}.',
  'reads exactly two files, {file}, and it reads {count}.':
    'השלב צריך לקרוא שני קבצים בדיוק, והוא קורא {count}.',
  "reads the voice, and a song's lyrics second, and it reads {count} files.":
    'השלב צריך לקרוא את הקול, ולשיר גם את המילים שלו אחריו, והוא קורא {count} קבצים.',
  'reads {count} files; a HeyGen step reads one, the script the presenter says.':
    'השלב קורא {count} קבצים, והוא צריך לקרוא אחד: התסריט של המגיש.',
  "reads nothing: the files it brings are the Member's, from the Pipeline's Linked assets.":
    'השלב לא צריך לקרוא קבצים: הוא מביא את הקבצים שמקושרים למסלול התוכן.',
  'reads {files}, and nothing else (it reads {count}).':
    'השלב צריך לקרוא רק את הצילומים ואת רשימת החיתוכים, כשיש כזאת, והוא קורא {count} קבצים.',
  'writes "{key}", but {made}, so the file it writes must end in {ending}.':
    'השלב כותב את ״{key}״, והשם של הקובץ צריך להיגמר ב-\u2066{ending}\u2069.',

  // The Member's own files
  "needs settings.linked, the kind of the Member's files it brings, one of {known} (it has {given}).":
    'ב-settings.linked צריך להיות סוג הקבצים שהשלב מביא, אחד מאלה: {known} (עכשיו: {given}).',
  'has settings.stills {given}; it is the seconds between two stills of a video, from {least} to {most}.':
    'settings.stills הוא {given}, והוא צריך להיות מספר השניות בין תמונה לתמונה של סרטון, {least} עד {most}.',
  "needs settings.footage, the folder of the Member's footage, as one of the paths it reads (it has {given}).":
    'ב-settings.footage צריכה להיות תיקיית הצילומים, מתוך הקבצים שהשלב קורא (עכשיו: {given}).',
  'has both cuts and a cutList; it cuts by one of them.': 'יש כאן גם cuts וגם cutList, וצריך רק אחד מהם.',
  'has settings.cuts that cannot be cut by: {why}': 'אי אפשר לחתוך לפי settings.cuts:‏ {why}',
  'needs settings.cutList, the cut list an earlier AI step wrote, as one of the paths it reads, or the cuts written in settings.cuts (it has {given}).':
    'ב-settings.cutList צריכה להיות רשימת החיתוכים משלב AI קודם, או שהחיתוכים צריכים לעמוד ב-settings.cuts (עכשיו: {given}).',
  'Cut {number}': 'חיתוך {number}',
  'The cut list holds no cuts.': 'ברשימת החיתוכים אין חיתוכים.',
  'The cut list holds {count} cuts; a Post has at most {most}.':
    'ברשימת החיתוכים יש {count} חיתוכים, ובפוסט יכולים להיות עד {most}.',
  '{cut}: n {given} is not a file of the footage; write a whole number, counted from 1.':
    '{cut}: ‏n הוא {given}, והוא צריך להיות המספר של קובץ מהצילומים, בספירה מ-1.',
  '{cut}: from {given} is not a second of the file.': '{cut}: ‏from הוא {given}, וזו לא שנייה בקובץ.',
  '{cut}: to {given} is not a second after from.': '{cut}: ‏to הוא {given}, וזו לא שנייה אחרי from.',
  '{cut}: boxes is a list of 1 to {most} boxes, set one above the other.':
    '{cut}: ‏boxes צריך להיות רשימה של 1 עד {most} תיבות, אחת מעל השנייה.',
  "{cut}, box {number} is not a box [left, top, width, height] in the video's own pixels.":
    '{cut}, תיבה {number}: היא צריכה להיות [left, top, width, height] בפיקסלים של הסרטון.',
  '{cut} is of file {number}, and the footage has {count} videos.':
    '{cut}: הקובץ הוא {number}, ויש רק {count} סרטונים.',
  '{cut} ends at {end} s, after its file ends ({length} s).':
    '{cut}: הסיום ({end} שניות) הוא אחרי הסוף של הקובץ ({length} שניות).',
  "{cut}, box {number} is not inside its file's picture ({width}x{height}).":
    '{cut}, תיבה {number}: היא יוצאת מהתמונה של הקובץ (\u2066{width}×{height}\u2069).',

  // Pages on the web
  "The Shop page step's {file} has no name, price and where to buy.":
    'בקובץ \u2068{file}\u2069 של השלב ״דף החנות״ חסרים השם, המחיר והמקום לקנות.',
  "The shop's page does not say the product's name.": 'בדף של החנות אין שם למוצר.',
  "The shop's page does not say the product's price.": 'בדף של החנות אין מחיר למוצר.',
  "The shop's page has no address to buy from.": 'בדף של החנות אין כתובת לקנות בה.',
  'has the address {given}, which is not a web page (https).':
    'הכתובת היא {given}, וזה לא דף אינטרנט (https).',
  "has no address: the web address of the shop's page of the product.": 'חסרה הכתובת של המוצר בדף החנות.',
  "reads files, and it reads only the shop's page.": 'השלב קורא קבצים, והוא צריך לקרוא רק את הדף של החנות.',
  'has no address: the web address of the page the Member linked.': 'חסרה הכתובת של הדף שקישרתם.',
  'reads files, and it reads only the page.': 'השלב קורא קבצים, והוא צריך לקרוא רק את הדף.',

  // Voices, music and pictures of tools
  "needs the template: the name or id of one of the Maker's Canva templates, up to {most} characters.":
    'חסר template: השם או המזהה של אחת התבניות שלכם ב-Canva, עד {most} תווים.',
  'needs a standIn: the Built-in Pictures step that makes these pictures the free way when Canva cannot, as its settings.':
    'חסר standIn: ההגדרות של השלב שיוצר את התמונות בחינם כש-Canva לא יכול.',
  'has a standIn action {given}; the free way is one of {known}.':
    'הפעולה ב-standIn היא {given}, והדרך החינמית היא אחת מאלה: {known}.',
  'has a free way (standIn) that {why}': 'הדרך החינמית (standIn): {why}',
  'has settings.addon {given}, but this step speaks with the Add-on "chatterbox".':
    'settings.addon הוא {given}, והשלב הזה מדבר עם התוסף ״chatterbox״.',
  'has settings.language {given}, which is not "auto" or a two-letter language such as "he" or "en".':
    'settings.language הוא {given}, והוא צריך להיות ״auto״ או שתי אותיות של שפה, כמו ״he״ או ״en״.',
  'The brief has no "{key}" to choose the music by.': 'בתקציר חסר {key}, שלפיו בוחרים את המוזיקה.',
  "The brief has {key} {given}, which the Recipe's music step has no words for (it has {known}).":
    'בתקציר {key} הוא {given}, ושלב המוזיקה במתכון לא מכיר אותו (הוא מכיר {known}).',
  'needs settings.action "text_to_speech", the call this step makes ("compose_music" is the Music step\'s; it has {given}).':
    'ב-settings.action צריך להיות ״text_to_speech״ (עכשיו: {given}).',
  'needs settings.voice_id, the id of an ElevenLabs voice (it has {given}).':
    'ב-settings.voice_id צריך להיות המזהה של קול ב-ElevenLabs (עכשיו: {given}).',
  'needs settings.model_id, such as "{model}" (it has {given}).':
    'ב-settings.model_id צריך להיות מודל כמו ״{model}״ (עכשיו: {given}).',
  'needs settings.tail_seconds, a whole number of seconds above 0, or none (it has {given}).':
    'ב-settings.tail_seconds צריך להיות מספר שלם של שניות, גדול מ-0, או כלום (עכשיו: {given}).',
  'needs settings.prompt, the text of the music prompt with {mood} and {lane} where they go.':
    'חסר settings.prompt: ההנחיה למוזיקה, עם {mood} ו-{lane} במקומות שלהם.',
  'has {given} in its prompt, which nothing fills in (only {mood} and {lane}).':
    'בהנחיה למוזיקה כתוב {given}, ואין מה שימלא אותו (רק {mood} ו-{lane}).',
  'needs settings.{key}: at least one name, each with the words that take its place in the prompt.':
    'חסר settings.{key}: לפחות שם אחד, וליד כל שם המילים שבאות במקומו בהנחיה.',
  "needs settings: the repository it sends the request to (via), the character's picture (reference), the fallback and the Example's plates/grok.json (grok).":
    'חסרות הגדרות: המאגר שאליו נשלחת הבקשה (via), התמונה של הדמות (reference), מה שבא במקום (fallback) והקובץ plates/grok.json של הדוגמה (grok).',
  "The reel's date ({given}) is not a day written as 2026-10-28, so the request cannot be named.":
    'התאריך של הריל ({given}) אינו יום כמו 2026-10-28, ולכן אי אפשר לתת שם לבקשה.',
  "The Post's id does not start with 8 letters or digits a request can be named after, so the request cannot be named.":
    'המזהה של הפוסט לא מתחיל ב-8 אותיות או ספרות, ולכן אי אפשר לתת שם לבקשה.',
  'The plate list has no plates to ask Grok for.': 'ברשימה אין תמונות לבקש מ-Grok.',
  "{plates} {shots} {have} no place to ask Grok for: the visual script is from before Vellora kept each plate's place. Make the Visual script step again.":
    'לא כתוב מה מצויר בתמונות ({shots}), ולכן אי אפשר לבקש אותן מ-Grok: התסריט החזותי ישן מדי. צרו שוב את השלב ״תסריט חזותי״.',
  'has settings.action {given}; a HeyGen step makes a "video".':
    'settings.action הוא {given}, ושלב של HeyGen יוצר ״video״.',
  "needs avatar_id: the avatar look's id from HeyGen, up to {most} characters.":
    'חסר avatar_id: המזהה של הדמות ב-HeyGen, עד {most} תווים.',
  "needs voice_id: the voice look's id from HeyGen, up to {most} characters.":
    'חסר voice_id: המזהה של הקול ב-HeyGen, עד {most} תווים.',
  'has aspect_ratio {given}; HeyGen takes {known}.': 'aspect_ratio הוא {given}, ו-HeyGen מקבל {known}.',
  'has resolution {given}; HeyGen takes {known}.': 'resolution הוא {given}, ו-HeyGen מקבל {known}.',
  'has seconds that is not a length from 1 to {most} seconds.': 'seconds אינו אורך של 1 עד {most} שניות.',
  'needs settings: a prompt and a model.': 'חסרות הגדרות: הנחיה (prompt) ומודל (model).',
  'needs settings: a model.': 'חסרות הגדרות: מודל (model).',
  'has action {given}, and a Higgsfield step can only paint a "plate" or a batch of "plates".':
    'action הוא {given}, ושלב של Higgsfield מצייר רק תמונה אחת (״plate״) או כמה (״plates״).',
  'has action {given}, and a batch of plates has action "plates".':
    'action הוא {given}, ולציור של כמה תמונות הוא צריך להיות ״plates״.',
  'has a setting "{key}" that a plate does not have (it has {known}).':
    'יש כאן הגדרה ״{key}״, שאין לתמונה כזאת (יש לה {known}).',
  'needs {key} in its settings, as text.': 'חסר {key} בהגדרות, כטקסט.',
  'has {key} that is not text.': '{key} אינו טקסט.',
  'needs settings.voice, the name of a Kokoro voice such as "af_heart" (it has {given}).':
    'ב-settings.voice צריך להיות השם של קול של Kokoro, כמו ״af_heart״ (עכשיו: {given}).',
  'has the voice "{key}", which Vellora cannot speak yet: Japanese and Mandarin voices need a phonemizer it does not have.':
    'Vellora עוד לא יכולה לדבר בקול ״{key}״: לקולות ביפנית ובסינית חסר לה רכיב.',
  'has settings.speed {given}, which is not a number from {least} to {most}.':
    'settings.speed הוא {given}, והוא צריך להיות מספר בין {least} ל-{most}.',
  'needs settings.model, one of {known} (it has {given}).':
    'ב-settings.model צריך להיות אחד מאלה: {known} (עכשיו: {given}).',
  'has cover {given}, which must be one of "agent" and "given".':
    'cover הוא {given}, והוא צריך להיות ״agent״ או ״given״.',

  // Who painted each picture of a Post
  'file of who painted each plate': 'הקובץ שאומר מי צייר כל תמונה',
  'The {name} is not JSON.': '{name}: זה לא JSON.',
  'The {name} is not version 1 of it.': '{name}: זו לא גרסה 1.',
  'The {name} has no request named vellora-<day>-<code>-<code>.':
    '{name}: אין בו בקשה בשם \u2066vellora-<day>-<code>-<code>\u2069.',
  'The {name} lists no plates.': '{name}: אין בו תמונות.',
  'Plate {number} of the file of who painted each plate {why}': 'תמונה {number}: {why}',
  'has no shot number.': 'חסר המספר של השוט.',
  'has no plate file named plate_NN.png.': 'חסר קובץ בשם plate_NN.png.',
  'has no key of 20 hex characters.': 'חסר מפתח של 20 תווי hex.',
  'has a painter that is not one of {known}.': 'מי שצייר אותה אינו אחד מאלה: {known}.',
  'is a gap and does not say why.': 'היא חסרה, ולא כתוב למה.',
  'is painted and still says why it is a gap.': 'היא מצוירת, ועדיין כתוב למה היא חסרה.',
  'has {key} {given} in plates/grok.json, which must be {needed}.':
    '{key} ב-plates/grok.json הוא {given}, וצריך {needed}.',
  "the words every plate's prompt ends with when nobody is painted into it":
    'את המילים שבסוף ההנחיה לכל תמונה שאין בה דמות',
  "the words every plate's prompt ends with when the character is painted into it":
    'את המילים שבסוף ההנחיה לכל תמונה שהדמות מצוירת בה',
  "the path of the character's picture in the plates repo": 'את הנתיב של התמונה של הדמות במאגר התמונות',

  // AI steps, and the form of their answers
  'needs a prompt: the text the AI is asked to act on.': 'חסרה הנחיה (prompt): הטקסט שה-AI פועל לפיו.',
  'has {key} in its settings that is not true or false.': '{key} בהגדרות אינו true או false.',
  'has launchFilm in its settings without hyperframesPage: a launch film step writes a HyperFrames page.':
    'בהגדרות יש launchFilm בלי hyperframesPage, וסרט השקה נכתב כדף של HyperFrames.',
  'needs the schema of its answer, in its settings as schema.': 'חסר schema בהגדרות: הצורה של התשובה.',
  'has model {given}, which is not a model name ({known}).': 'model הוא {given}, וזה לא שם של מודל.',
  'has effort {given}, which is not an effort name ({known}).': 'effort הוא {given}, וזה לא שם של רמת מאמץ.',
  'one word of letters, digits and . _ : - [ ], starting with a letter or digit':
    'מילה אחת של אותיות, ספרות ו-. _ : - [ ], שמתחילה באות או בספרה',
  'The schema is not an object.': 'schema אינו אובייקט.',
  'The schema\'s root must have type "object".': 'השורש של schema צריך להיות מסוג ״object״.',
  'schema {why}': 'schema:‏ {why}',
  'schema.{key} {why}': 'schema.{key}:‏ {why}',
  '{where} is nested too deep.': '{where} עמוק מדי.',
  '{where}.{key} is not a schema.': '{where}.{key} אינו schema.',
  'has type {given}, which is not {known} or a list of them.':
    'type הוא {given}, והוא צריך להיות {known} או רשימה שלהם.',
  'has an {key} that is not a list with something in it.': '{key} אינו רשימה שיש בה משהו.',
  'has properties that are not an object.': 'properties אינו אובייקט.',
  'has required that is not a list of property names.': 'required אינו רשימה של שמות.',
  'has {key} {given}, which is not a count.': '{key} הוא {given}, וזה לא מספר שלם.',
  'has {key} {given}, which is not a number.': '{key} הוא {given}, וזה לא מספר.',
  'uses "{key}", which Vellora cannot check, so it cannot be used.':
    'יש כאן ״{key}״, ש-Vellora לא יכולה לבדוק, ולכן אי אפשר להשתמש בו.',

  // An answer that does not have that form
  '"{path}" {why}': '״{path}״: {why}',
  'the answer {why}': '{why}',
  'the result {why}': 'התוצאה: {why}',
  'is {what}, not {what2}.': 'זה {what}, ולא {what2}.',
  '{what} or {what2}': '{what} או {what2}',
  'a string': 'טקסט',
  'a number': 'מספר',
  'an integer': 'מספר שלם',
  'a boolean': 'true או false',
  'an object': 'אובייקט',
  'a list': 'רשימה',
  null: 'null',
  'is not one of {known}.': 'זה צריך להיות אחד מאלה: {known}.',
  'is not {number}.': 'זה צריך להיות {number}.',
  'is not "{key}".': 'זה צריך להיות ״{key}״.',
  'matches none of the shapes it may take.': 'זה לא באף אחת מהצורות האפשריות.',
  'must be at least {bound}.': 'זה צריך להיות לפחות {bound}.',
  'must be at most {bound}.': 'זה צריך להיות לכל היותר {bound}.',
  'must be more than {bound}.': 'זה צריך להיות יותר מ-{bound}.',
  'must be less than {bound}.': 'זה צריך להיות פחות מ-{bound}.',
  'is missing "{key}".': 'חסר כאן ״{key}״.',
  'has "{key}", which is not allowed.': 'יש כאן ״{key}״, שלא צריך להיות.',
  'must have at least {size}.': 'חסר כאן: צריך לפחות {size}.',
  'must have at most {size}.': 'יש כאן יותר מדי: מותר עד {size}.',
  '{name} must have at least {size}.': '{name}: צריך לפחות {size}.',
  '{name} must have at most {size}.': '{name}: מותר עד {size}.',
  '{name} is not one of its choices.': '{name}: זו לא אחת האפשרויות.',
  '{number} character': 'תו אחד',
  '{number} characters': '{number} תווים',
  '{number} item': 'פריט אחד',
  '{number} items': '{number} פריטים',
}
