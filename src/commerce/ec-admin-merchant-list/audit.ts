import { ecMerchantApi } from '@/core/api/ec/merchants'
import type {
  Merchant,
  MerchantAccountIssue,
  MerchantAudit,
  MerchantAuditResult,
} from '@/core/records/ec/merchants'
import { useOnce } from '@/core/use/once'
import { loadCurrentMerchant } from './loadCurrentMerchant'

const STATUS_AFTER: Record<MerchantAuditResult, number> = { PASS: 1, REJECT: 2, SUPPLEMENT: 3 }

/**
 * Decides applications and creates merchant accounts. The service does either only once, so the record is
 * read after a lost response. An initial password lost with the response can't be read again.
 */
export function useAudit() {
  const { once, isResultUnknown } = useOnce()

  /** Reads the new account from the merchant's record, when the response with its password was lost. */
  async function accountOf(merchant: Merchant): Promise<MerchantAccountIssue> {
    const now = await loadCurrentMerchant(merchant).catch(() => undefined)
    return now?.accountIssued === 1
      ? {
          merchantAccount: now.merchantAccount,
          tip: '初始密码没有送达。请在「用户管理」中为该账号重置密码，再告知商户。',
        }
      : { merchantAccount: '—', tip: '账号分配未返回结果，可在列表中重试分配' }
  }

  /** Returns undefined if nothing was decided. After an approval, the result has the new account. */
  async function decide(merchant: Merchant, audit: MerchantAudit) {
    const { merchantId } = merchant
    const done = await once({
      request: { merchantId, ...audit },
      about: `merchant ${merchantId}`,
      send: () => ecMerchantApi.audit(merchantId, audit),
      isDone: async () => {
        const now = await loadCurrentMerchant(merchant)
        // A colleague may have made the same decision with another remark.
        const isOwnRemark = !now?.auditRemark || now.auditRemark === audit.remark
        return now?.status === STATUS_AFTER[audit.result] && isOwnRemark && now
      },
      successMessage: (reply) => {
        if (audit.result !== 'PASS') return '审核意见已提交'
        return reply?.initPassword ? '审核通过，商家管理员账号已生成' : '审核已通过'
      },
      failed: '审核失败',
    })
    if (!done) return undefined
    // After a lost response, an earlier decision may have taken effect.
    const status = done.found?.status ?? STATUS_AFTER[audit.result]
    if (status !== STATUS_AFTER.PASS) return {}
    return { account: done.reply?.merchantAccount ? done.reply : await accountOf(merchant) }
  }

  async function issue(merchant: Merchant): Promise<MerchantAccountIssue | undefined> {
    const { merchantId } = merchant
    const done = await once({
      request: { merchantId, issue: true },
      about: `merchant ${merchantId}`,
      send: () => ecMerchantApi.issueAccount(merchantId),
      isDone: async () => (await loadCurrentMerchant(merchant))?.accountIssued === 1,
      successMessage: '账号已分配',
      failed: '分配账号失败',
    })
    return done && (done.reply ?? (await accountOf(merchant)))
  }

  return { decide, issue, isResultUnknown }
}
