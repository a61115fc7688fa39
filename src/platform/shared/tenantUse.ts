/* What the operator's lists of tenants can do alike. */
import { tenantApi } from '@/core/api/tenants'
import type { TenantUse } from '@/core/records/tenants'
import { attempt, confirmed } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { mayChange, type Loss } from './mayChange'

/** What is stopped, since when and why, in one line. */
export function stopSummary(use: TenantUse): string {
  const { suspendScopeDesc, suspendAt, suspendReason, suspendedModuleNames = [] } = use
  const parts = [
    suspendScopeDesc && `范围：${suspendScopeDesc}`,
    suspendAt && `停于 ${suspendAt}`,
    suspendReason && `原因：${suspendReason}`,
    suspendedModuleNames.length && `已锁：${suspendedModuleNames.join('、')}`,
  ]
  return parts.filter(Boolean).join('；') || '已停止使用'
}

interface Resume {
  question: string
  /** Its row as the service has it now. */
  now: () => Promise<TenantUse | undefined>
  said: (tip?: string) => string
  reload: () => unknown
}

/** Opens all products of a tenant again, after asking. */
export async function resumeUse(
  { tenantId, name, suspendAt }: TenantUse & { tenantId: number; name: string },
  { question, now, said, reload }: Resume,
): Promise<void> {
  if (!(await confirmed(question, { title: '恢复使用', type: 'info', confirmButtonText: '确认恢复' }))) return
  const lossOf = (use: TenantUse) =>
    use.suspended &&
    use.suspendAt !== suspendAt && {
      title: '停用有变动',
      text: `「${name}」在列表加载后又被停用（${stopSummary(use)}）。继续会取消这次停用。`,
      yes: '仍要恢复',
    }
  const done =
    (await mayChange(now, lossOf, '恢复失败')) &&
    (await attempt(() => tenantApi.resumeTenant(tenantId), '恢复失败'))
  if (done) message.success(said(done.reply?.tip))
  void reload()
}

/** What a new last day would take away from a term. */
export const shortened = (name: string, lastDay?: string, wanted?: string): Loss | false =>
  !!wanted &&
  !!lastDay &&
  wanted < lastDay.slice(0, 10) && {
    title: '服务期会缩短',
    text: `「${name}」现在到 ${lastDay.slice(0, 10)} 才到期，改为 ${wanted} 会提前到期。`,
    yes: '仍要缩短',
  }
