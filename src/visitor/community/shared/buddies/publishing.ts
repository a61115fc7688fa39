import { ecBuddyApi } from '@/core/api/ec/buddies'
import type { BuddyPost, BuddyPostWrite } from '@/core/records/ec/buddies'
import { useAuthStore } from '@/core/session/auth'
import { useOnce } from '@/visitor/ui/once'

/** Publishes a post once, though its answer may get lost: then its author's own posts tell whether it is there. */
export function usePostPublishing() {
  const auth = useAuthStore()
  const { create, unsure } = useOnce()

  async function publishOnce<Reply>(
    request: Pick<BuddyPostWrite, 'title' | 'destName'>,
    send: () => Promise<Reply>,
  ): Promise<{ reply?: Reply; newest?: BuddyPost } | undefined> {
    /** The newest first. */
    let alike: BuddyPost[] = []
    const done = await create({
      request,
      send,
      alike: async () => {
        // Guests have none; the service leads them to the sign-in.
        const own = auth.isLogin ? await ecBuddyApi.mine() : []
        return (alike = own.filter(
          ({ title, destName }) => title === request.title && destName === request.destName,
        ))
      },
      reload: () => {},
      failed: '发布失败',
    })
    return done && { reply: done.reply, newest: alike[0] }
  }

  return { publishOnce, unsure }
}
