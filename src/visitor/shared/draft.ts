import { ref, type Ref } from 'vue'
import { onBeforeRouteLeave, useRoute, useRouter } from 'vue-router'
import type { Id } from '@/core/records/common'
import { losesLongText } from '@/core/lib/formChanges'
import { useAuthStore } from '@/core/session/auth'
import { useLeaveQuestion } from '@/core/use/leaveQuestion'

const LOGIN_PAGE = '/login/h5'
const isDetour = (path: string, detours: string[] = []) => path === LOGIN_PAGE || detours.includes(path)

interface Draft {
  value: unknown
  /** The user who typed it; null for a guest. */
  authorId: Id | null
}

/** The page that the visitor has left for a detour, with its drafts by name. Only in memory, never stored. */
let leftPage: { path: string; drafts: Map<string, Draft> } | undefined

/** Path of the last page on which a draft with some content was restored. */
let restoredPath = ''

export const hasRestoredDraft = (path: string): boolean => restoredPath === path

/** For tests: clears what a reload would clear. */
export const clearDrafts = () => {
  leftPage = undefined
  restoredPath = ''
}

interface Options {
  /** Needed if one page has several drafts. */
  name?: string
  /** Paths, besides the login page, that the visitor may visit without losing the draft. */
  detours?: string[]
}

/**
 * A form's content that survives a detour: the visitor signs in, or opens one of the `detours`, and finds it
 * unchanged on return. It is deleted when any other page opens, and another user never sees it.
 *
 *     const form = useDraft(emptyForm)
 */
export function useDraft<T>(createEmpty: () => T, { name = '', detours }: Options = {}): Ref<T> {
  const route = useRoute()
  const router = useRouter()
  const { userId } = useAuthStore()
  const belongsToUser = ({ authorId }: Draft) => !authorId || !userId || authorId === userId
  const savedDraft = leftPage?.path === route.fullPath ? leftPage.drafts.get(name) : undefined
  const draft = savedDraft && belongsToUser(savedDraft) ? savedDraft : undefined
  const typed = ref(draft ? draft.value : createEmpty()) as Ref<T>
  const authorId = draft?.authorId ?? userId
  leftPage?.drafts.delete(name)
  if (draft && JSON.stringify(draft.value) !== JSON.stringify(createEmpty())) restoredPath = route.fullPath

  // Reads the path only now, because a filter in the address may have changed since the page opened.
  onBeforeRouteLeave((next, { fullPath }) => {
    if (!isDetour(next.path, detours)) return
    if (leftPage?.path !== fullPath) startSaving(fullPath)
    leftPage!.drafts.set(name, { value: typed.value, authorId })
  })

  /** Deletes the drafts as soon as the visitor opens a page that is no detour. */
  function startSaving(path: string): void {
    const current = { path, drafts: new Map<string, Draft>() }
    leftPage = current
    const stopListening = router.afterEach((openedPage) => {
      if (isDetour(openedPage.path, detours) || openedPage.fullPath === path) return
      stopListening()
      if (leftPage === current) leftPage = undefined
    })
  }

  return typed
}

interface GuardedDraft<T> {
  draft: Ref<T>
  /** Call this after the text was sent: then the visitor can leave the page without a question. */
  markSaved: () => void
}

/**
 * A draft for longer texts: before the visitor leaves for a page that is no detour, a question warns that the
 * text will be lost.
 *
 *     const { draft: form, markSaved } = useGuardedDraft(emptyForm)
 */
export function useGuardedDraft<T>(createEmpty: () => T, options: Options = {}): GuardedDraft<T> {
  const draft = useDraft(createEmpty, options)
  const empty = createEmpty()
  const markSaved = useLeaveQuestion(
    () => losesLongText(draft.value, empty),
    (path) => isDetour(path, options.detours),
  )
  return { draft, markSaved }
}
