/*
 * Lets guests read approved shares and signed-in visitors publish and like them. A new share
 * starts as waiting and stays out of the list, the detail page and the likes until the office
 * approves it, which isPublic tests in each case. Whatever guests read goes through forVisitors,
 * which removes private details.
 */
import { DRIVE_SHARE_TYPES, type DriveShareWrite } from '../../../src/core/records/ec/drive'
import { guests, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import {
  degrees,
  fromJson,
  idIn,
  arrayOf,
  oneOf,
  optional,
  withMessage,
  text,
  type Fields,
  type Reader,
} from '../../core/input'
import { listOf, recordFrom } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { maskName } from '../../core/visitors'
import { pictureAddress } from '../pictures'
import { driveRoutes } from './driveBook'
import { driveShares, isPublic, newest, shareView, type Share } from './driveShareBook'

const MAX_PICTURES = 9
const MIN_GUIDE_LENGTH = 30

/**
 * Parses the JSON text, checks each address and writes it out again, so the stored text has one
 * uniform spelling whatever spaces the client sent.
 */
const pictures: Reader<string> = (...args) =>
  JSON.stringify(fromJson(arrayOf(pictureAddress, MAX_PICTURES))(...args))

const shareFields: Fields<DriveShareWrite & Pick<Share, 'imagesJson'>> = {
  shareType: oneOf(DRIVE_SHARE_TYPES) as Reader<DriveShareWrite['shareType']>,
  title: withMessage('标题为 1 到 60 字', text(60)),
  content: withMessage('正文最多 2000 字', optional(text(2000), '')),
  imagesJson: optional(pictures, null),
  routeId: optional(idIn(driveRoutes), null),
  locationName: withMessage('拍摄地点最多 60 字', optional(text(60), '')),
  lng: optional(degrees(180), null),
  lat: optional(degrees(90), null),
}

/** Leaves out the coordinates: they may be where the author lives. */
function forVisitors(share: Share) {
  // shareView keeps the coordinates and the full name for the office, so visitors must not be
  // given its result directly.
  const { lng: _lng, lat: _lat, ...view } = shareView(share)
  return { ...view, authorName: maskName(share.authorName) }
}

/** A share that isn't approved counts as missing. */
function publicShare(call: Call): Share {
  const share = recordFrom(driveShares, call)
  // The same sentence as for an unknown id, so the answer doesn't reveal that a share is waiting
  // or rejected.
  return isPublic(share) ? share : refuse(driveShares(call).notFoundMessage)
}

function publish(call: Call) {
  const share = call.read(shareFields)
  if (share.shareType === 'GUIDE' && share.content.length < MIN_GUIDE_LENGTH) refuse('攻略正文请不少于 30 字')
  // Covers both a missing list (null) and an empty one. Comparing with '[]' works because the
  // pictures reader has rewritten the text: '[ ]' arrives here as '[]'.
  if (share.shareType === 'PHOTO' && (share.imagesJson ?? '[]') === '[]') refuse('发布美图请至少上传一张照片')
  const { userId, realName, username } = call.user
  driveShares(call).add({
    ...share,
    userId,
    authorName: realName || username,
    createTime: call.scope.time(),
    status: 0,
    viewCount: 0,
    likeCount: 0,
  })
  return { tip: '已提交，审核通过后会出现在自驾圈' }
}

/** Counts one like per visitor, however often the call is sent. */
function like(call: Call) {
  const share = publicShare(call)
  // The list is created on the record itself when missing, so the push below is remembered for the
  // next call.
  const likedBy = (share.likedBy ??= [])
  if (!likedBy.includes(call.user.userId)) {
    likedBy.push(call.user.userId)
    // Grows from the starting number: a seeded share with 73 likes has 74 after its first visitor,
    // while likedBy holds one id.
    share.likeCount++
  }
  return { likeCount: share.likeCount }
}

export const driveShareArea: Area = {
  ...guests({
    'GET /api/v1/ec/drive/share/list': listOf(driveShares, {
      filterBy: ['shareType'],
      only: isPublic,
      order: newest,
      view: forVisitors,
    }),
    'GET /api/v1/ec/drive/share/{id}': (call) => {
      const share = publicShare(call)
      // Counted only after publicShare has let the share through.
      share.viewCount++
      return forVisitors(share)
    },
  }),
  ...signedIn({
    'POST /api/v1/ec/drive/share/publish': publish,
    'POST /api/v1/ec/drive/share/like/{id}': like,
  }),
}
