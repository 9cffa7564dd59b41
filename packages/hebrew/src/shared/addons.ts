import type { WordTable } from '@vellora/records/core/words.ts'

/** Add-ons, the tools that make a Recipe's steps, and what stands in for them. */
export const HEBREW_ADDONS: WordTable = {
  // Cards
  Install: 'להתקין',
  'Install · {size}': 'להתקין · {size}',
  'Add your {name} key': 'להוסיף את המפתח של {name}',
  '+ {addonSizeText} once for {name}': 'ועוד {addonSizeText}, פעם אחת, בשביל {name}',
  '{Number} GB': '\u2066{Number} GB\u2069',
  Free: 'בחינם',
  'On your plan': 'במנוי שלכם',
  'Paid per use': 'בתשלום לפי שימוש',
  free: 'בחינם',
  'on your plan': 'במנוי שלכם',
  "on the Member's own plan": 'במנוי של מי שמשתמש בו',
  'Not on this Computer yet.': 'עוד לא במחשב הזה.',
  'Needs a sign-in first.': 'קודם צריך להתחבר אליו.',
  'Needs your key first.': 'קודם צריך את המפתח שלכם.',
  'Waiting for {value} in your browser': 'מחכים ל{value} בדפדפן שלכם',
  "The online service's answer does not list the Add-ons.": 'התשובה של השירות המקוון לא מפרטת את התוספים.',

  // The kinds of step
  Voice: 'קול',
  'Music and sound': 'מוזיקה וצלילים',
  'Video clips': 'קטעי וידאו',
  Editing: 'עריכה',
  Motion: 'תנועה',
  '3D': 'תלת-ממד',
  Ideas: 'רעיונות',

  // What makes a step in place of a tool
  'Kokoro voice': 'הקול של Kokoro',
  'Library music bed': 'מוזיקת רקע מהספרייה',
  'Caption timing (Parakeet)': 'תזמון הכתוביות (Parakeet)',
  'Library pictures, moving': 'תמונות מהספרייה, בתנועה',
  'Library pictures': 'תמונות מהספרייה',
  FFmpeg: 'FFmpeg',
  HyperFrames: 'HyperFrames',
  'Moving shapes': 'צורות בתנועה',
  'Your AI Account': 'חשבון ה-AI שלכם',
  "the Page's music beds in the Library": 'מוזיקת הרקע שבספרייה של העמוד',
  'the built-in caption timing': 'התזמון המובנה של הכתוביות',
  'Library pictures that pan and zoom': 'תמונות מהספרייה עם תנועה וזום',
  'pictures from the Library': 'תמונות מהספרייה',
  'moving shapes on a HyperFrames page': 'צורות בתנועה בדף של HyperFrames',
  "your AI Account's own ideas": 'הרעיונות של חשבון ה-AI שלכם',
  'with Kokoro voice': 'עם הקול של Kokoro',
  "from the Page's music beds in the Library": 'ממוזיקת הרקע שבספרייה של העמוד',
  'with the built-in caption timing': 'עם התזמון המובנה של הכתוביות',
  'from Library pictures that pan and zoom': 'מתמונות מהספרייה עם תנועה וזום',
  'from pictures in the Library': 'מתמונות מהספרייה',
  'with FFmpeg': 'עם FFmpeg',
  'with a HyperFrames page': 'עם דף של HyperFrames',
  'as moving shapes on a HyperFrames page': 'כצורות בתנועה בדף של HyperFrames',
  "by your AI Account, from the Pipeline's brief": 'מחשבון ה-AI שלכם, לפי התיאור של מסלול התוכן',
  'This Computer has no {toolName}.': 'במחשב הזה אין {toolName}.',
  "{toolName} couldn't start on this Computer.": '{toolName} לא הצליח להיפתח במחשב הזה.',
  "This Computer's graphics card is not strong enough for {toolName}.":
    'כרטיס המסך במחשב הזה לא חזק מספיק בשביל {toolName}.',
  'You have no {toolName} sign-in.': 'אתם לא מחוברים ל{toolName}.',
  '{who} has no {toolName} sign-in.': 'ל{who} אין חיבור ל{toolName}.',
  'The {toolName} plan does not do this step.': 'המנוי ב{toolName} לא כולל את השלב הזה.',
  '{toolName} was pulled from Add-ons.': '{toolName} הוסר מהתוספים.',
  '{noToolWords} Here, {name} are made the free way, {how}.{hebrewNote}':
    '{noToolWords} במקום זה מקבלים {name} בדרך החינמית, {how}.{hebrewNote}',
  '{noToolWords} Here, {name} is made the free way, {how}.{hebrewNote}':
    '{noToolWords} במקום זה מקבלים {name} בדרך החינמית, {how}.{hebrewNote}',
  '{value}, so {name} are made the free way': '{value}, ולכן מקבלים {name} בדרך החינמית',
  '{value}, so {name} is made the free way': '{value}, ולכן מקבלים {name} בדרך החינמית',
  '{name} does not work in Hebrew.': '{name} לא עובד בעברית.',

  // What Vellora makes a Recipe's step with
  "Vellora's video render": 'הפקת הסרטונים של Vellora',
  "Vellora's picture maker": 'יצירת התמונות של Vellora',
  'Caption timing': 'תזמון הכתוביות',
  "Your Music Folder or Vellora's beat": 'תיקיית המוזיקה שלכם או קצב של Vellora',
  "Vellora's film checks": 'בדיקות הסרטים של Vellora',
  'Your Music Folder': 'תיקיית המוזיקה שלכם',
  'Free 3D icons': 'סמלי תלת-ממד בחינם',
  'Grok paints the plates overnight. klein paints any plate Grok leaves.':
    'Grok מצייר את התמונות במשך הלילה, ו-klein מצייר את מה ש-Grok לא הספיק.',

  // Why a tool makes a step; {words} is what the step needs
  "{name} would be the pick for {words}, but it would pass this Pipeline's {value} credit cap, so {name2} does it.":
    '{name} הכי מתאים ל{words}, אבל הוא יעבור את תקרת הקרדיטים של {value} במסלול התוכן הזה. לכן {name2} עושה את זה.',
  'Nothing here does {words} yet, so {name} stands in, and it does not work in Hebrew.':
    'עוד אין כאן כלי ל{words}. {name} מחליף אותו, והוא לא עובד בעברית.',
  '{name} is the only tool here that does {words}.': '{name} הוא הכלי היחיד כאן ל{words}.',
  'Nothing else here does {words}, so it is made the free way, {how}.':
    'אין כאן כלי אחר ל{words}, ולכן זה נעשה בדרך החינמית, {how}.',
  '{name} scores {whole} of 5 for {words}, a point or more above the best free tool, {name2}.':
    '{name} מקבל {whole} מתוך 5 ל{words}, לפחות נקודה יותר מהכלי הטוב ביותר בחינם, {name2}.',
  '{name} is {costPhrase}': '{name} {costPhrase}',
  '{kind} and as good as {name} for {words}.': '{kind}, וטוב כמו {name} ל{words}.',
  '{kind} and close to {name} for {words}, so it wins on cost.':
    '{kind}, וכמעט טוב כמו {name} ל{words}, ולכן המחיר הכריע.',
  '{name} and {name2} score the same for {words}, and {name3} is quicker.':
    'ל{name} ול{name2} אותו ציון ל{words}, ו{name3} מהיר יותר.',
  '{name} scores {whole} of 5 for {words}.': '{name} מקבל {whole} מתוך 5 ל{words}.',

  // Another tool for a step. The window shows what follows the tool's name, so the name stands first.
  '{name} would do this': '{name} יעשה את זה',
  '{lead} better': '{lead} טוב יותר',
  '{lead}{cost}, and better': '{lead}{cost}, וטוב יותר',
  '{lead}{cost}, just as well': '{lead}{cost}, טוב באותה מידה',
  '{lead}{cost}, though {value}': '{lead}{cost}, אבל {value}',
  'a bit rougher': 'קצת פחות טוב',
  rougher: 'פחות טוב',
  'Scores higher than {against}': 'הציון שלו גבוה יותר משל {against}',
  'As good as {against}': 'טוב כמו {against}',
  'A little rougher than {against}': 'קצת פחות טוב מ{against}',
  'Clearly rougher than {against}': 'הרבה פחות טוב מ{against}',
  ', but paid, so each Post costs more': ', אבל בתשלום, ולכן כל פוסט עולה יותר',
  ', and free, so each Post costs less': ', ובחינם, ולכן כל פוסט עולה פחות',
  'Vellora makes it itself, on any Computer.': 'Vellora עושה את זה בעצמה, בכל מחשב.',
  'Chosen by a Member instead of {toolName}.': 'נבחר על ידי מישהו מהעמוד במקום {toolName}.',
  'about {costPart}': 'בערך {costPart}',
  '{costAmount} a Post on your {value} balance': '{costAmount} לפוסט מהיתרה שלכם ב{value}',
  '{costAmount} a Post on your {value} plan': '{costAmount} לפוסט מהמנוי שלכם ב{value}',
  '{count} credits': { one: 'קרדיט אחד', two: 'שני קרדיטים', other: '{count} קרדיטים' },
  'Choose a tool for the step.': 'בחרו כלי לשלב.',
  'That is not a step of a Recipe.': 'אין שלב כזה במתכון.',
  'That is not a tool Vellora has.': 'ב-Vellora אין כלי כזה.',
  'Say which version of the Recipe you were looking at.': 'ציינו על איזו גרסה של המתכון הסתכלתם.',
  'Say what you want changed in the Recipe.': 'כתבו מה לשנות במתכון.',
  'Say it in {RECIPE_CHANGE_REQUEST_MAX} characters or fewer.':
    'כתבו את זה ב{RECIPE_CHANGE_REQUEST_MAX} תווים לכל היותר.',

  // What is wrong with the catalogue
  'An entry of the Add-ons catalogue is not an object.': 'אחד התוספים ברשימה אינו אובייקט.',
  'The entry {id}': 'התוסף {id}',
  'An entry': 'אחד התוספים',
  'The entry {id} is listed twice.': 'התוסף {id} מופיע פעמיים.',
  "{where}'s part {name}": 'החלק {name} של {where}',

  // What is wrong with the tools of a Recipe's steps
  "A step's need is not an object.": 'מה שהשלב צריך אינו אובייקט.',
  "A step's need names the step {value}, which is not one of {value2}.":
    'אין סוג שלב {value}. הסוגים הם {value2}.',
  "A step's need has no words of 1 to {STEP_NEED_WORDS_MOST} characters.":
    'חסר תיאור של מה שהשלב צריך, עד {STEP_NEED_WORDS_MOST} תווים.',
  "A step's need says Hebrew with something that is not yes or no.": 'לא כתוב אם השלב צריך עברית.',
  'Step tool {value}': 'כלי {value}',
  "The step's tool": 'הכלי של השלב',
  'The tools of the steps are not a list.': 'הכלים של השלבים אינם רשימה.',
  'A Recipe has at most 20 steps with a tool.': 'במתכון יש עד 20 שלבים עם כלי.',
  'The step "{stepId}" has more than one tool.': 'לשלב ״{stepId}״ יש יותר מכלי אחד.',
  'The tool of the step "{stepId}" is for a step the Recipe does not have.':
    'יש כלי לשלב ״{stepId}״, שלא נמצא במתכון.',
  '{where} is not an object.': '{where} אינו אובייקט.',
  '{where} names a step that is not a plain folder name.': 'השם של השלב של {where} אינו שם פשוט של תיקייה.',
  '{where} is for a kind of step Vellora does not have.': '{where} הוא לסוג שלב שאין ב-Vellora.',
  '{where} has no need of 1 to {STEP_NEED_WORDS_MOST} characters and a yes or no for Hebrew.':
    'ל{where} חסר תיאור של מה שהשלב צריך, עד {STEP_NEED_WORDS_MOST} תווים, ואם הוא צריך עברית.',
  '{where} has a tool that is not an id.': 'המזהה של {where} אינו תקין.',
  '{where} has a Stand-in that is not an id.': 'המזהה של התחליף של {where} אינו תקין.',
  '{where} has a tool or Stand-in with no name.': 'חסר שם ל{where} או לתחליף שלו.',
  '{where} has a cost that is not free, on your plan or paid.':
    'לא כתוב אם {where} הוא בחינם, במנוי שלכם או בתשלום.',
  '{where} has no reason of up to {STEP_TOOL_TEXT_MOST} characters.':
    'לא כתוב למה נבחר {where}, עד {STEP_TOOL_TEXT_MOST} תווים.',
  '{where} does not say whether Vellora or a Member decided it.':
    'לא כתוב מי בחר את {where}, ‏Vellora או מישהו מהעמוד.',
}
