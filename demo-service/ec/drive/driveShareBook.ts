import { DRIVE_SHARE_STATUS, DRIVE_SHARE_TYPES, type DriveShare } from '../../../src/core/records/ec/drive'
import { records } from '../../core/world'
import { shareSeeds } from './shareSeeds'

export interface Share extends Omit<DriveShare, 'shareTypeDesc' | 'statusDesc'> {
  id: number
  userId: number
  imagesJson: string | null
  /** Users who liked it. `likeCount` also holds the likes that it started with. */
  likedBy?: number[]
}

const APPROVED = 1

export const driveShares = records<Share>('id', shareSeeds, '内容不存在或未通过审核')

/** Other visitors see a share only after its approval. */
export const isPublic = ({ status }: Share) => status === APPROVED

export const newest = (a: Share, b: Share) => b.createTime.localeCompare(a.createTime)

export const shareView = ({ userId: _author, likedBy: _visitors, ...share }: Share): DriveShare => ({
  ...share,
  shareTypeDesc: DRIVE_SHARE_TYPES[share.shareType],
  statusDesc: DRIVE_SHARE_STATUS[share.status],
})
