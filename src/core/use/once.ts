import { confirmed, inform, tellFailure } from './actions'
import { onceWith } from './onceWith'

export { LOOK_AGAIN } from './onceWith'

/**
 * For what must not happen twice: money that moves, a handover, a new entry. When nobody answers, the record
 * is read, and the screen goes on if the request turns out to be done. A record without it proves nothing,
 * for the service may still be at work: so it is read again before anything more is sent.
 *
 *     const { once, unsure } = useOnce()
 *
 *     const done = await once({
 *       request,
 *       send: (key) => cardApi.refund(request, key),
 *       isDone: async () => (await cardApi.detail(cardNo)).refundStatus === 1,
 *       failed: '退卡失败',
 *     })
 *     if (done) emit('refunded')
 *
 * A new record, whatever it is, goes through `create`. It asks for no more than the records alike, which a
 * keyword alone doesn't find: another one whose name contains it would be taken for the one that got no answer.
 *
 *     const done = await create({
 *       request: body,
 *       send: () => ecGuideApi.createRoute(body),
 *       alike: async () => (await ecGuideApi.routes()).filter(({ name }) => name === body.name),
 *       reload: () => emit('saved'),
 *       failed: '保存失败',
 *     })
 *
 * With `idField: 'id'` beside `alike`, `done.found` is the new record wherever `done.reply` got lost.
 *
 * While `unsure`, the record could not be read either. The next press then only reads, and its button says
 * so: `unsure ? LOOK_AGAIN : '确认退卡'`. Where the screen lets its user choose what is changed, `unsure` must
 * follow the choice: `useOnce(() => `modules of ${tenantId.value}`)`.
 */
export const useOnce = onceWith({
  tell: tellFailure,
  inform,
  ask: (text, { title, yes }) => confirmed(text, { title, confirmButtonText: yes, autofocus: false }),
})
