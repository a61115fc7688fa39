/*
 * A simulated third-party payment: a page where the visitor pays, gives up, or pays with a late confirmation.
 * Payments are confirmed only through this page.
 */
import { yuanOf } from '../../src/core/lib/money'
import { guests, signedIn, type Area } from '../core/access'
import { fileCall, FileReply, type Call } from '../core/call'
import { recordFrom } from '../core/lists'
import { refuse } from '../core/refusal'
import { payments, type Payment } from './paymentBook'

const LATE_MS = 6000

const page = ({ payNo, payMethod, amountCent }: Payment) => `<!doctype html>
<html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><link rel="icon" href="data:,">
<title>模拟支付</title>
<style>
  body { margin: 0; padding: 28px 20px; font: 16px/1.6 "PingFang SC", "Microsoft YaHei", "Noto Sans CJK SC", sans-serif; text-align: center }
  b { display: block; margin: 4px 0 22px; font-size: 32px }
  button { display: block; width: 100%; height: 46px; margin-top: 10px; border: 1px solid #d3dbe0; border-radius: 8px; background: #fff; font: inherit }
  button.pay { border: 0; color: #fff; background: ${payMethod === 'ALIPAY' ? '#1677ff' : '#07a155'} }
</style>
${payMethod === 'ALIPAY' ? '支付宝' : '微信支付'}（模拟）<b>¥${yuanOf(amountCent)}</b>
<button class="pay" data-result="paid">支付</button>
<button data-result="late">支付，但确认晚到几秒</button>
<button data-result="left">放弃支付</button>
<script>
  document.onclick = async ({ target }) => {
    const result = target.dataset.result
    if (!result) return
    await fetch('/api/v1/ec/pay/side/${payNo}?result=' + result, { method: 'POST', mode: 'no-cors' })
    history.back()
  }
</script>`

/** Sandboxed, so that it can't read the client's storage, just like a page of another host. */
const SANDBOX = { 'Content-Security-Policy': "sandbox allow-scripts; frame-ancestors 'none'" }

function confirm(call: Call): void {
  const {
    scope,
    query: { result },
  } = call
  const payment = recordFrom(payments, call)
  if (payment.isOver || (result !== 'paid' && result !== 'late')) return
  payment.isOver = true
  if (result === 'paid') payment.onPaid()
  else scope.world.runAt(scope.now() + LATE_MS, payment.onPaid)
}

export const paymentArea: Area = {
  // Open to guests: a payment provider doesn't know the users, only the number of the payment.
  ...guests({
    'GET /api/v1/ec/pay/side/{payNo}': fileCall(
      (call) => new FileReply(page(recordFrom(payments, call)), 'text/html; charset=utf-8', SANDBOX),
    ),
    'POST /api/v1/ec/pay/side/{payNo}': confirm,
  }),
  // The client can't mark an order as paid.
  'POST /api/v1/ec/pay/callback': signedIn(() => refuse('支付结果只由支付方通知')),
}
