import { ecBuddyApi } from '@/core/api/ec/buddies'
import type { BuddyPostWrite } from '@/core/records/ec/buddies'
import { useAuthStore } from '@/core/session/auth'
import { useOnce } from '@/core/use/once'

/** Publishes a post once. After a lost response, the list of the user's own posts shows whether it was saved. */
export function usePostPublishing() {
  const auth = useAuthStore()
  const { create, isResultUnknown } = useOnce()

  const publishOnce = <Reply extends { tip?: string } | null>(
    request: Pick<BuddyPostWrite, 'title' | 'destName'>,
    send: () => Promise<Reply>,
  ) =>
    create({
      request,
      send,
      findSimilar: async () => {
        // Guests have no posts. Publishing asks them to sign in.
        const ownPosts = auth.isLogin ? await ecBuddyApi.mine() : []
        return ownPosts.filter(
          ({ title, destName }) => title === request.title && destName === request.destName,
        )
      },
      idField: 'id',
      reload: () => {},
      successMessage: (reply) => reply?.tip || '发布成功',
      failed: '发布失败',
    })

  return { publishOnce, isResultUnknown }
}
