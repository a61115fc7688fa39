import { DRIVE_SHARE_TYPES, type DriveShareWrite } from '../../../src/core/records/ec/drive'
import { guests, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import {
  degrees,
  fromJson,
  idIn,
  many,
  oneOf,
  optional,
  saying,
  text,
  type Fields,
  type Reader,
} from '../../core/input'
import { listOf, named } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { maskName } from '../../core/visitors'
import { pictureAddress } from '../pictures'
import { driveRoutes } from './driveBook'
import { driveShares, isPublic, newest, shareView, type Share } from './driveShareBook'

const MOST_PICTURES = 9
const LEAST_OF_A_GUIDE = 30

const pictures: Reader<string> = (...given) =>
  JSON.stringify(fromJson(many(pictureAddress, MOST_PICTURES))(...given))

const written: Fields<DriveShareWrite & Pick<Share, 'imagesJson'>> = {
  shareType: oneOf(DRIVE_SHARE_TYPES) as Reader<DriveShareWrite['shareType']>,
  title: saying('标题为 1 到 60 字', text(60)),
  content: saying('正文最多 2000 字', optional(text(2000), '')),
  imagesJson: optional(pictures, null),
  routeId: optional(idIn(driveRoutes), null),
  locationName: saying('拍摄地点最多 60 字', optional(text(60), '')),
  lng: optional(degrees(180), null),
  lat: optional(degrees(90), null),
}

/** The named place is for everybody; the exact one may be where the author lives. */
function forVisitors(share: Share) {
  const { lng: _lng, lat: _lat, ...view } = shareView(share)
  return { ...view, authorName: maskName(share.authorName) }
}

/** What isn't approved is missing for visitors. */
function publicShare(call: Call): Share {
  const share = named(driveShares, call)
  return isPublic(share) ? share : refuse(driveShares(call).missing)
}

function publish(call: Call) {
  const share = call.read(written)
  if (share.shareType === 'GUIDE' && share.content.length < LEAST_OF_A_GUIDE) refuse('攻略正文请不少于 30 字')
  if (share.shareType === 'PHOTO' && (share.imagesJson ?? '[]') === '[]') refuse('发布美图请至少上传一张照片')
  const { userId, realName, username } = call.user
  driveShares(call).add({
    ...share,
    ...{ userId, authorName: realName || username, createTime: call.scope.time() },
    ...{ status: 0, viewCount: 0, likeCount: 0 },
  })
  return { tip: '已提交，审核通过后会出现在自驾圈' }
}

/** Each visitor's like counts once, however often it is sent. */
function like(call: Call) {
  const share = publicShare(call)
  const likedBy = (share.likedBy ??= [])
  if (!likedBy.includes(call.user.userId)) {
    likedBy.push(call.user.userId)
    share.likeCount++
  }
  return { likeCount: share.likeCount }
}

export const driveShareArea: Area = {
  ...guests({
    'GET /api/v1/ec/drive/share/list': listOf(driveShares, {
      same: ['shareType'],
      only: isPublic,
      order: newest,
      view: forVisitors,
    }),
    'GET /api/v1/ec/drive/share/{id}': (call) => {
      const share = publicShare(call)
      share.viewCount++
      return forVisitors(share)
    },
  }),
  ...signedIn({
    'POST /api/v1/ec/drive/share/publish': publish,
    'POST /api/v1/ec/drive/share/like/{id}': like,
  }),
}
