import { INVITE_MEMBERS_ACCESS } from '../people/invitation.ts'
import { MANAGE_MEMBERS_ACCESS } from '../people/members.ts'
import { changeEntry, type ListedEntry, memberEntry, NOT_NOW, wordPair } from './action-list-entries.ts'

export const MEMBER_ENTRIES: readonly ListedEntry[] = [
  memberEntry(
    'invite_member',
    'change',
    INVITE_MEMBERS_ACCESS,
    ['members.invite'],
    'Invites someone with an access.',
    wordPair('Inviting Members', 'להזמין חברים'),
    {
      question: wordPair('Send this Invitation?', 'לשלוח את ההזמנה הזו?'),
      button: wordPair('Send Invitation', 'שלח הזמנה'),
      leave: NOT_NOW,
    },
    {
      way: 'undo',
      how: wordPair(
        "Undo cancels the Invitation, so its link stops working. It can't take back an email that was sent.",
        'ביטול מבטל את ההזמנה, והקישור שלה מפסיק לעבוד. הוא לא מחזיר אימייל שכבר נשלח.',
      ),
    },
  ),
  memberEntry(
    'resend_invitation',
    'change',
    INVITE_MEMBERS_ACCESS,
    ['members.resend'],
    'Sends an Invitation again.',
    wordPair('Sending an Invitation again', 'לשלוח הזמנה שוב'),
    {
      question: wordPair('Send this Invitation again?', 'לשלוח את ההזמנה הזו שוב?'),
      button: wordPair('Send again', 'שלח שוב'),
      leave: NOT_NOW,
    },
    { way: 'cannot' },
  ),
  memberEntry(
    'cancel_invitation',
    'delete',
    INVITE_MEMBERS_ACCESS,
    ['members.cancel'],
    'Cancels an Invitation.',
    wordPair('Cancelling an Invitation', 'לבטל הזמנה'),
    {
      question: wordPair('Cancel this Invitation?', 'לבטל את ההזמנה הזו?'),
      button: wordPair('Cancel Invitation', 'בטל הזמנה'),
      leave: NOT_NOW,
    },
    { way: 'cannot' },
  ),
  memberEntry(
    'change_access',
    'change',
    MANAGE_MEMBERS_ACCESS,
    ['members.changeAccess'],
    "Changes a Member's access.",
    wordPair("Changing a Member's access", 'לשנות את ההרשאה של חבר'),
    {
      question: wordPair("Change this Member's access?", 'לשנות את ההרשאה של החבר הזה?'),
      button: wordPair('Change access', 'שנה הרשאה'),
      leave: NOT_NOW,
    },
    {
      way: 'undo',
      how: wordPair(
        "Undo gives them the access they had. A Manager who steps down can't take it back.",
        'ביטול מחזיר להם את ההרשאה שהייתה להם. מנהל שהוריד את עצמו לא יכול להחזיר אותה.',
      ),
    },
  ),
  memberEntry(
    'remove_member',
    'delete',
    MANAGE_MEMBERS_ACCESS,
    ['members.remove'],
    'Removes a Member.',
    wordPair('Removing a Member', 'להסיר חבר'),
    {
      question: wordPair('Remove this Member from the Page?', 'להסיר את החבר הזה מהעמוד?'),
      button: wordPair('Remove from Page', 'הסר מהעמוד'),
      leave: NOT_NOW,
    },
    { way: 'cannot' },
  ),
]

/** The changes to this Computer. */
export const COMPUTER_ENTRIES: readonly ListedEntry[] = [
  changeEntry(
    'change_computer_settings',
    'computer',
    'change',
    'self',
    ['settings.changeComputer', 'settings.changeHandoff'],
    "Changes this Computer's settings: look, language, library layout, starting Vellora when you log in, the tray, the Clips row.",
    wordPair("Changing this Computer's settings", 'לשנות את ההגדרות של המחשב הזה'),
    {
      question: wordPair("Change this computer's settings?", 'לשנות את ההגדרות של המחשב הזה?'),
      button: wordPair('Change settings', 'שנה הגדרות'),
      leave: NOT_NOW,
    },
    {
      way: 'undo',
      how: wordPair('Undo puts each setting back as it was.', 'ביטול מחזיר כל הגדרה כמו שהייתה.'),
    },
  ),
  changeEntry(
    'set_making_here',
    'members',
    'change',
    'editor',
    ['computers.setMaking'],
    "Turns a Page's making on this Computer on or off.",
    wordPair('Making Posts on this Computer', 'ליצור פוסטים במחשב הזה'),
    {
      question: wordPair('Change making on this computer?', 'לשנות את היצירה במחשב הזה?'),
      button: wordPair('Change', 'שנה'),
      leave: NOT_NOW,
    },
    { way: 'undo', how: wordPair('Undo puts the switch back as it was.', 'ביטול מחזיר את המתג כמו שהיה.') },
  ),
]
