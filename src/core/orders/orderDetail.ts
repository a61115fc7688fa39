import { ref, watch } from 'vue'
import { checkApi } from '@/core/api/checks'
import { orderApi } from '@/core/api/orders'
import { useLoad } from '@/core/use/load'

const PICTURE_SIZE = 280
const FAILED = '加载详情失败'

interface OrderDetailOptions {
  /** Shows no message if only the picture of the ticket code can't be loaded. */
  silentPicture?: boolean
}

/** Loads a ticket order and the picture of its code. `pictureUrl` is valid until the screen is left. */
export function useOrderDetail(orderNo: string, { silentPicture }: OrderDetailOptions = {}) {
  const { data: order, busy, failure, reload } = useLoad(() => orderApi.detail(orderNo), { failed: FAILED })
  const { data: picture, reload: loadPicture } = useLoad(
    () => (order.value?.qrcode ? checkApi.qrcodeBlob(order.value.qrcode, PICTURE_SIZE) : undefined),
    { immediate: false, failed: FAILED, silent: silentPicture },
  )
  const pictureUrl = ref('')

  watch(order, loadPicture)
  watch(picture, (blob, _before, onCleanup) => {
    const url = blob ? URL.createObjectURL(blob) : ''
    pictureUrl.value = url
    onCleanup(() => URL.revokeObjectURL(url))
  })

  return { order, busy, failure, reload, pictureUrl }
}
