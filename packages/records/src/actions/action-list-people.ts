/*
 * Describes as data the changes the agent may ask for around a Page's Members and around this
 * Computer; nothing here carries a change out. Each list is built once, when the module loads, by
 * spreading the arrays that the helpers return. A helper call fixes the area and access for its
 * whole block, turns each key into the entry's name, and adds "Not now" as the way out, since no
 * card here names its own. The second list uses plain `changes`, so `alwaysAsks` follows the kind
 * there: `set_making_here` is a 'change' and gets false, although its area is 'members'.
 */
import { INVITE_MEMBERS_ACCESS } from '../people/invitation.ts'
import { MANAGE_MEMBERS_ACCESS } from '../people/members.ts'
import { changes, type ListedEntry, memberChanges, wordPair } from './action-list-entries.ts'

/**
 * Access is set per block, so moving an entry from one block to the other changes who may ask for
 * it. `memberChanges` sets `alwaysAsks` to true after the kind has been looked at: `invite_member`
 * is a 'change', which gives false at first, and ends up true, while `remove_member` is a 'delete'
 * and is true already. Building these with plain `changes` would lose that for inviting, resending
 * and changing access. An entry whose `putBack` is 'undo' must carry `how` in both languages, and
 * one with 'cannot' has no such text. Keys must differ between the blocks too, because spreading
 * arrays keeps both entries of a repeated name.
 */
export const MEMBER_ENTRIES: readonly ListedEntry[] = [
  ...memberChanges(INVITE_MEMBERS_ACCESS, {
    invite_member: {
      kind: 'change',
      calls: ['members.invite'],
      says: 'Invites someone with an access.',
      doing: wordPair('Inviting Members', 'להזמין חברים'),
      card: {
        question: wordPair('Send this Invitation?', 'לשלוח את ההזמנה הזו?'),
        button: wordPair('Send Invitation', 'שלח הזמנה'),
      },
      putBack: {
        way: 'undo',
        how: wordPair(
          "Undo cancels the Invitation, so its link stops working. It can't take back an email that was sent.",
          'ביטול מבטל את ההזמנה, והקישור שלה מפסיק לעבוד. הוא לא מחזיר אימייל שכבר נשלח.',
        ),
      },
    },
    resend_invitation: {
      kind: 'change',
      calls: ['members.resend'],
      says: 'Sends an Invitation again.',
      doing: wordPair('Sending an Invitation again', 'לשלוח הזמנה שוב'),
      card: {
        question: wordPair('Send this Invitation again?', 'לשלוח את ההזמנה הזו שוב?'),
        button: wordPair('Send again', 'שלח שוב'),
      },
      putBack: { way: 'cannot' },
    },
    cancel_invitation: {
      kind: 'delete',
      calls: ['members.cancel'],
      says: 'Cancels an Invitation.',
      doing: wordPair('Cancelling an Invitation', 'לבטל הזמנה'),
      card: {
        question: wordPair('Cancel this Invitation?', 'לבטל את ההזמנה הזו?'),
        button: wordPair('Cancel Invitation', 'בטל הזמנה'),
      },
      putBack: { way: 'cannot' },
    },
  }),
  ...memberChanges(MANAGE_MEMBERS_ACCESS, {
    change_access: {
      kind: 'change',
      calls: ['members.changeAccess'],
      says: "Changes a Member's access.",
      doing: wordPair("Changing a Member's access", 'לשנות את ההרשאה של חבר'),
      card: {
        question: wordPair("Change this Member's access?", 'לשנות את ההרשאה של החבר הזה?'),
        button: wordPair('Change access', 'שנה הרשאה'),
      },
      putBack: {
        way: 'undo',
        how: wordPair(
          "Undo gives them the access they had. A Manager who steps down can't take it back.",
          'ביטול מחזיר להם את ההרשאה שהייתה להם. מנהל שהוריד את עצמו לא יכול להחזיר אותה.',
        ),
      },
    },
    remove_member: {
      kind: 'delete',
      calls: ['members.remove'],
      says: 'Removes a Member.',
      doing: wordPair('Removing a Member', 'להסיר חבר'),
      card: {
        question: wordPair('Remove this Member from the Page?', 'להסיר את החבר הזה מהעמוד?'),
        button: wordPair('Remove from Page', 'הסר מהעמוד'),
      },
      putBack: { way: 'cannot' },
    },
  }),
]

/** The changes to this Computer. */
export const COMPUTER_ENTRIES: readonly ListedEntry[] = [
  ...changes('computer', 'self', {
    change_computer_settings: {
      kind: 'change',
      calls: ['settings.changeComputer', 'settings.changeHandoff'],
      says: "Changes this Computer's settings: look, language, library layout, starting Vellora when you log in, the tray, the Clips row.",
      doing: wordPair("Changing this Computer's settings", 'לשנות את ההגדרות של המחשב הזה'),
      card: {
        question: wordPair("Change this computer's settings?", 'לשנות את ההגדרות של המחשב הזה?'),
        button: wordPair('Change settings', 'שנה הגדרות'),
      },
      putBack: {
        way: 'undo',
        how: wordPair('Undo puts each setting back as it was.', 'ביטול מחזיר כל הגדרה כמו שהייתה.'),
      },
    },
  }),
  ...changes('members', 'editor', {
    set_making_here: {
      kind: 'change',
      calls: ['computers.setMaking'],
      says: "Turns a Page's making on this Computer on or off.",
      doing: wordPair('Making Posts on this Computer', 'ליצור פוסטים במחשב הזה'),
      card: {
        question: wordPair('Change making on this computer?', 'לשנות את היצירה במחשב הזה?'),
        button: wordPair('Change', 'שנה'),
      },
      putBack: {
        way: 'undo',
        how: wordPair('Undo puts the switch back as it was.', 'ביטול מחזיר את המתג כמו שהיה.'),
      },
    },
  }),
]
