import { ecMerchantApi } from '@/core/api/ec/merchants'
import type {
  Merchant,
  MerchantAccountIssue,
  MerchantAudit,
  MerchantAuditResult,
} from '@/core/records/ec/merchants'
import { useOnce } from '@/core/use/once'
import { merchantNow } from './merchantNow'

const STATUS_AFTER: Record<MerchantAuditResult, number> = { PASS: 1, REJECT: 2, SUPPLEMENT: 3 }

/**
 * Decides an application, and opens the account of a merchant. Both can be done once only, so the record is
 * read when no answer came. A password that got lost with the answer is shown by nobody any more.
 */
export function useAudit() {
  const { once, unsure } = useOnce()

  async function accountOf(merchant: Merchant): Promise<MerchantAccountIssue> {
    const now = await merchantNow(merchant).catch(() => undefined)
    return now?.accountIssued === 1
      ? {
          merchantAccount: now.merchantAccount,
          tip: '初始密码没有送达。请在「用户管理」中为该账号重置密码，再告知商户。',
        }
      : { merchantAccount: '—', tip: '账号分配未返回结果，可在列表中重试分配' }
  }

  /** Gives the account that an approval opens. */
  async function decide(merchant: Merchant, audit: MerchantAudit) {
    const { merchantId } = merchant
    const done = await once({
      request: { merchantId, ...audit },
      about: `merchant ${merchantId}`,
      send: () => ecMerchantApi.audit(merchantId, audit),
      isDone: async () => {
        const now = await merchantNow(merchant)
        // A colleague may have decided the same for another reason.
        const isOwnReason = !now?.auditRemark || now.auditRemark === audit.remark
        return now?.status === STATUS_AFTER[audit.result] && isOwnReason && now
      },
      said: (reply) => {
        if (audit.result !== 'PASS') return '审核意见已提交'
        return reply?.initPassword ? '审核通过，商家管理员账号已生成' : '审核已通过'
      },
      failed: '审核失败',
    })
    // After a lost answer, it may be an earlier decision that holds.
    const status = done?.found?.status ?? STATUS_AFTER[audit.result]
    if (!done || status !== STATUS_AFTER.PASS) return done && {}
    return { account: done.reply?.merchantAccount ? done.reply : await accountOf(merchant) }
  }

  async function issue(merchant: Merchant): Promise<MerchantAccountIssue | undefined> {
    const { merchantId } = merchant
    const done = await once({
      request: { merchantId, issue: true },
      about: `merchant ${merchantId}`,
      send: () => ecMerchantApi.issueAccount(merchantId),
      isDone: async () => (await merchantNow(merchant))?.accountIssued === 1,
      said: '账号已分配',
      failed: '分配账号失败',
    })
    return done && (done.reply ?? (await accountOf(merchant)))
  }

  return { decide, issue, unsure }
}
