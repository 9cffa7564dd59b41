import type { WordTable } from '@vellora/records/core/words.ts'

/** What the chat says in the agent's place, and why it turns a message or a press down. */
export const AGENT_CHAT_REFUSAL_WORDS: WordTable = {
  'Sign in to Vellora to chat with the agent.': 'היכנס ל-Vellora כדי לדבר עם הסוכן.',
  "Only the button on Vellora's card does this. Press it, or Not now, and then write.":
    'רק הכפתור שבכרטיס של Vellora עושה את זה. לחץ עליו, או על ”לא עכשיו“, ואז כתוב.',
  'The agent is still answering. Wait for it, or stop it first.':
    'הסוכן עדיין עונה. חכה לו, או עצור אותו קודם.',
  'A Pipeline is being made. Wait a moment.': 'מסלול תוכן נוצר עכשיו. חכה רגע.',
  'The chat changed while the Page was being read. Send the message again.':
    'הצ׳אט השתנה בזמן שהעמוד נקרא. שלח את ההודעה שוב.',
  'The chat changed while the message was being sent. Send it again.':
    'הצ׳אט השתנה בזמן שההודעה נשלחה. שלח אותה שוב.',
  'The chat changed while the Page was being read. Try again.': 'הצ׳אט השתנה בזמן שהעמוד נקרא. נסה שוב.',
  'The chat changed while the message was being sent. Try again.': 'הצ׳אט השתנה בזמן שההודעה נשלחה. נסה שוב.',
  'There is nothing to try again.': 'אין מה לנסות שוב.',
  'This build of Vellora cannot plan Pipelines.': 'הגרסה הזו של Vellora לא יכולה לתכנן מסלולי תוכן.',
  'There is no round of questions to answer.': 'אין סבב שאלות לענות עליו.',
  'That is not a card of this chat.': 'זה לא כרטיס של הצ׳אט הזה.',
  'That card is not in this chat.': 'הכרטיס הזה לא נמצא בצ׳אט הזה.',
  'That card was decided already.': 'כבר התקבלה החלטה על הכרטיס הזה.',
  'That card is not waiting for a yes.': 'הכרטיס הזה לא מחכה לאישור.',
  'Say yes to making it without that part first.': 'קודם אשר להכין אותו בלי החלק הזה.',
  'That is not in this chat.': 'זה לא נמצא בצ׳אט הזה.',
  'It is being built again already.': 'הוא כבר נבנה שוב.',
  'Stopped before the agent answered.': 'נעצר לפני שהסוכן ענה.',
  'The agent panel cannot ask {name} yet.': 'חלונית הסוכן עדיין לא יכולה לשאול את {name}.',
  'The agent could not be asked: {reason}': 'לא היה אפשר לשאול את הסוכן: {reason}',
  'Vellora could not tell which files go with the message. Drop them again.':
    'Vellora לא הצליחה לדעת אילו קבצים שייכים להודעה. גרור אותם שוב.',
  'Vellora could not tell which video goes with the message. Drop it again.':
    'Vellora לא הצליחה לדעת איזה סרטון שייך להודעה. גררו אותו שוב.',
  'This build of Vellora cannot take a video you like.': 'הגרסה הזו של Vellora לא יכולה לקבל סרטון שאהבתם.',
  'Vellora could not tell which file was dropped.': 'Vellora לא הצליחה לדעת איזה קובץ נגרר.',
  'Vellora could not take in that video. Try dropping it again.':
    'Vellora לא הצליחה לקלוט את הסרטון. נסו לגרור אותו שוב.',
  'Vellora could not take in the video you dropped. Try again.':
    'Vellora לא הצליחה לקלוט את הסרטון שגררתם. נסו שוב.',
  'Vellora could not find that video any more. Drop it here again.':
    'Vellora כבר לא מוצאת את הסרטון הזה. גררו אותו לכאן שוב.',
  'Vellora could not work out what you asked for. Press Try again, or say it in other words.':
    'Vellora לא הצליחה להבין מה ביקשתם. לחצו על ״לנסות שוב״, או נסחו את זה אחרת.',
  'Vellora could not save this chat on this Computer. The disk may be full, or the folder in use by another program.':
    'Vellora לא הצליחה לשמור את הצ׳אט הזה במחשב. ייתכן שהדיסק מלא, או שתוכנה אחרת משתמשת בתיקייה.',
  'Vellora could not delete that chat from this Computer. Another program may have it open, so try again in a moment.':
    'Vellora לא הצליחה למחוק את הצ׳אט מהמחשב. ייתכן שהוא פתוח בתוכנה אחרת, אז נסו שוב בעוד רגע.',
  'This chat uses it, but it was not kept for new chats.':
    'הצ׳אט הזה משתמש בזה, אבל זה לא נשמר לצ׳אטים חדשים.',
  'That line is not in this chat.': 'השורה הזו לא נמצאת בצ׳אט הזה.',
  'Vellora could not tell its team just now. Try again in a moment.':
    'Vellora לא הצליחה לעדכן את הצוות שלה כרגע. נסו שוב בעוד רגע.',
  'The online service would not keep it': 'השירות המקוון לא הסכים לשמור את זה',
  "keep the question for Vellora's list": 'לשמור את השאלה ברשימה של Vellora',
  "keep the request for Vellora's list": 'לשמור את הבקשה ברשימה של Vellora',
  "keep how the Build went for Vellora's list": 'לשמור ברשימה של Vellora איך עברה הבנייה',
  'Only an Editor or a Manager of the Page plans Pipelines': 'רק עורך או מנהל של העמוד מתכנן מסלולי תוכן',
  'Only an Editor or a Manager of the Page builds Pipelines': 'רק עורך או מנהל של העמוד בונה מסלולי תוכן',
}
