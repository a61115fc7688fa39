/*
 * Holds the packages that a tenant can buy for its commerce module, shared by the whole platform.
 * The order of the seeds matters, because a new module starts with the first plan.
 */
import type { PackagePlan } from '../../../src/core/records/ec/platform'
import { platformWide, records } from '../../core/world'

export interface StoredPlan extends PackagePlan {
  planId: number
  /**
   * Also ranks plans: a renewal replaces a running plan only if its plan lasts at least as long,
   * so 30 days never replace 365.
   */
  durationDays: number
}

/** Plans that the operator offers. A tenant's commerce module refers to its plan by the code. */
export const plans = platformWide(
  records<StoredPlan>(
    'planId',
    () => [
      {
        planName: '基础版',
        planCode: 'basic',
        price: 9800,
        durationDays: 365,
        quota: { 账号: 20, 设备: 10, 商品: 200 },
        description: '单一景区的门票与特产线上销售',
      },
      {
        planName: '专业版',
        planCode: 'pro',
        price: 29_800,
        durationDays: 365,
        quota: { 账号: 100, 设备: 60, 商品: 2000 },
        description: '多商家入驻、分销推广与会员账户',
      },
      {
        planName: '旺季月包',
        planCode: 'season',
        price: 1280,
        durationDays: 30,
        quota: null,
        description: '按月开通，旺季随用随续',
      },
    ],
    '套餐不存在',
  ),
)
