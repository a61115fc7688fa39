import { guests, type Area } from '../../core/access'
import { listOf } from '../../core/kept'
import { maskName } from '../../core/visitors'
import { driveShares, isPublic, newest, shareView, type Share } from './driveShareBook'

const forVisitors = (share: Share) => ({ ...shareView(share), authorName: maskName(share.authorName) })

export const driveShareArea: Area = guests({
  'GET /api/v1/ec/drive/share/list': listOf(driveShares, {
    same: ['shareType'],
    only: isPublic,
    order: newest,
    view: forVisitors,
  }),
})
