/* Shared by the operator's lists of tenants. */
import { tenantApi } from '@/core/api/tenants'
import type { TenantUse } from '@/core/records/tenants'
import { attempt, confirmed } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { mayChange, type ChangeWarning } from './mayChange'

/** One line with the stopped products, the time and the reason. */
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

interface ResumeOptions {
  question: string
  loadCurrent: () => Promise<TenantUse | undefined>
  successMessage: (tip?: string) => string
  reload: () => unknown
}

/** Resumes all products of a tenant after a confirmation. */
export async function resumeUse(
  { tenantId, name, suspendAt }: TenantUse & { tenantId: number; name: string },
  { question, loadCurrent, successMessage, reload }: ResumeOptions,
): Promise<void> {
  if (!(await confirmed(question, { title: '恢复使用', type: 'info', confirmButtonText: '确认恢复' }))) return

  /** Returns a warning if the products were stopped again since the list was loaded. */
  function warningFor(use: TenantUse): ChangeWarning | undefined {
    if (!use.suspended || use.suspendAt === suspendAt) return undefined
    return {
      title: '停用有变动',
      text: `「${name}」在列表加载后又被停用（${stopSummary(use)}）。继续会取消这次停用。`,
      yes: '仍要恢复',
    }
  }

  const done =
    (await mayChange(loadCurrent, warningFor, '恢复失败')) &&
    (await attempt(() => tenantApi.resumeTenant(tenantId), '恢复失败'))
  if (done) message.success(successMessage(done.reply?.tip))
  void reload()
}

/** Returns a warning if a new end date would shorten the contract. */
export function warnIfShorter(name: string, currentEnd?: string, newEnd?: string): ChangeWarning | undefined {
  const currentDay = currentEnd?.slice(0, 10)
  if (!currentDay || !newEnd || newEnd >= currentDay) return undefined
  return {
    title: '服务期会缩短',
    text: `「${name}」现在到 ${currentDay} 才到期，改为 ${newEnd} 会提前到期。`,
    yes: '仍要缩短',
  }
}
