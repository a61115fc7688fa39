import { ecBuddyApi } from '@/core/api/ec/buddies'
import type { BuddyPostWrite } from '@/core/records/ec/buddies'
import { useAuthStore } from '@/core/session/auth'
import { useOnce } from '@/core/use/once'

/** Publishes a post once, though its answer may get lost: then its author's own posts tell whether it is there. */
export function usePostPublishing() {
  const auth = useAuthStore()
  const { create, unsure } = useOnce()

  const publishOnce = <Reply extends { tip?: string } | null>(
    request: Pick<BuddyPostWrite, 'title' | 'destName'>,
    send: () => Promise<Reply>,
  ) =>
    create({
      request,
      send,
      alike: async () => {
        // Guests have none; the service leads them to the sign-in.
        const own = auth.isLogin ? await ecBuddyApi.mine() : []
        return own.filter(({ title, destName }) => title === request.title && destName === request.destName)
      },
      idField: 'id',
      reload: () => {},
      said: (reply) => reply?.tip || '发布成功',
      failed: '发布失败',
    })

  return { publishOnce, unsure }
}
