/*
 * Switches the sharing of a lesson on and off, lifts its protection, and describes both. Each
 * route first finds the entry and asks for the right to share it. Those that change something do
 * so next and then describe the entry as found anew, so the answer shows the new state.
 */
import { MESSAGE_KEYS, WEB_ROOT } from '../../../contract/paths.ts'
import { id } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { requireRight } from '../drive/core/rightsOf.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { changeLesson, type Editor } from './changeLesson.ts'
import { findLessonEntry } from './rights.ts'

type SharingCall = Editor & { origin: string; body: { id: string } }

/** Opens a lesson to the school's staff by its address. Each takes the lesson's id or its entry's. */
export const lessonSharing = resource({
  'POST /drive/item/share/crud/get': {
    access: 'staff',
    body: { id },
    answer: (call) => describeSharing(call),
  },
  'POST /drive/item/share/crud': {
    access: 'staff',
    body: { id },
    answer: (call) => switchSharing(call, true),
  },
  'POST /drive/item/unshare/crud': {
    access: 'staff',
    body: { id },
    answer: (call) => switchSharing(call, false),
  },
  'PUT /drive/item/set/unprotected': {
    access: 'staff',
    body: { id },
    answer: (call) => {
      // This check passes for the author while the lesson is protected, or the protection could
      // not be lifted here. It is changeLesson that refuses to share a protected lesson.
      const entry = requireOwnLesson(call, call.body.id)
      updateEntry(call, entry, { protected: false })
      return describeSharing(call)
    },
  },
})

function switchSharing(call: SharingCall, openCollaboration: boolean) {
  changeLesson(call, requireOwnLesson(call, call.body.id), [{ type: 'lessonShareUpdate', data: { openCollaboration } }])
  return describeSharing(call)
}

function describeSharing(call: SharingCall) {
  // Looked up again rather than handed over by the caller, whose entry was read before the change.
  const entry = requireOwnLesson(call, call.body.id)
  return {
    url: `${call.origin}${WEB_ROOT}#!/planner/${entry.objectId}`,
    openCollaboration: entry.openCollaboration,
    protectedObject: entry.protected,
  }
}

/**
 * An id without an entry is refused as access denied, not reported as missing.
 */
function requireOwnLesson(reader: Reader, lessonId: string): Entry {
  const entry = findLessonEntry(reader.db, lessonId)
  if (!entry) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return requireRight(reader, entry, 'share')
}
