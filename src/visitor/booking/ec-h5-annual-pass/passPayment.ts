import { ref } from 'vue'
import { annualPassApi } from '@/core/api/annualPasses'
import type { Id } from '@/core/records/common'
import { resultOf, visit } from '@/visitor/shared/payments/paymentStep'
import PaymentStep from '@/visitor/shared/payments/PaymentStep.vue'
import { inform, showDialog, toast } from '@/visitor/ui'

const PAID = ['ISSUING', 'ACTIVE', 'PARTIAL_USED', 'MANUAL']

/** Takes the visitor to the payment side's page for a pass, and finds out whether it was paid. */
export function usePassPayment(userId: Id, reload: () => Promise<void>) {
  const payingFor = ref<string>()

  async function pay({ passNo, payUrl }: { passNo: string; payUrl?: string }): Promise<void> {
    if (payingFor.value || !payUrl) return
    payingFor.value = passNo
    await visit(payUrl, (page) => showDialog(PaymentStep, { page }))
    const result = await resultOf(async () =>
      (await annualPassApi.my(userId)).some((pass) => pass.passNo === passNo && PAID.includes(pass.status)),
    )
    payingFor.value = undefined
    void reload()
    if (result === 'paid') return toast('支付成功，正在出票', 'success')
    await inform('还没有收到付款。如已付款，到账后会自动出票；如未付款，可在年卡上继续支付，不会重复扣款。', {
      title: '支付结果',
    })
  }

  return { pay, payingFor }
}
