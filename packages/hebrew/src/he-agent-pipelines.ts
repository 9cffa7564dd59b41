import type { WordTable } from '@vellora/records/core/words.ts'

/** The agent's changes to Pipelines. */
export const HEBREW_AGENT_PIPELINES: WordTable = {
  'Someone has changed this since, so Undo left it as it is.':
    'מישהו שינה את זה מאז, ולכן הביטול השאיר את זה כמו שזה.',
  'Someone has changed this while the card waited, so it was left as it is. Ask again to see it as it is now.':
    'מישהו שינה את זה בזמן שהכרטיס המתין, ולכן זה נשאר כמו שהוא. בקשו שוב כדי לראות את זה כמו שזה עכשיו.',
  'What a Post of this Pipeline costs has changed since this card was drawn, so Autopilot was not switched on. Ask again to see the new cost.':
    'העלות של פוסט במסלול התוכן הזה השתנתה מאז שהכרטיס הוצג, ולכן הטייס האוטומטי לא הופעל. בקשו שוב כדי לראות את העלות החדשה.',
}
