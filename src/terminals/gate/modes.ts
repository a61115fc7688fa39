/** The scan field in each mode. `field` is the name of its text in `useScanTexts`. */
export const MODES = {
  qrcode: {
    field: 'qrcode',
    label: '二维码',
    placeholder: '扫码枪请对准此处 — 自动识别并回车提交',
    action: '核验',
  },
  card: {
    field: 'cardNo',
    label: '会员卡号',
    placeholder: '刷会员卡 / 输入卡号 — 回车核销',
    action: '核销',
  },
  activate: {
    field: 'activation',
    label: '待激活的卡号',
    placeholder: '刷会员卡 / 输入卡号 — 回车激活',
    action: '激活',
  },
} as const
