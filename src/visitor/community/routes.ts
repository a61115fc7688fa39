/*
 * Builds the route records of the visitor's community pages. One shared `page` function turns a
 * path, a title and a loader into a record, and the exported array collects the results. Each
 * component sits behind a dynamic import, so its code is fetched when its loader runs, not when
 * this list is read.
 */
import { pagesOf } from '@/core/routes'

const page = pagesOf('ec-h5')

/**
 * Paths are relative, and `:id` marks a parameter. Where a record is spread and then given a
 * `name`, that name must stay after the spread, because the later property wins.
 */
export const visitorRoutes = [
  page('ai', 'AI 讲解', () => import('./ec-h5-ai/AiAssistant.vue')),
  page('suggestion', '投诉与建议', () => import('./ec-h5-suggestion/Suggestion.vue')),
  page('buddy', '周边搭子', () => import('./ec-h5-buddy/Buddy.vue')),
  page('buddy-publish', '发布搭子', () => import('./ec-h5-buddy-publish/BuddyPublish.vue')),
  page('buddy-mine', '我的搭子', () => import('./ec-h5-buddy-mine/BuddyMine.vue')),
  {
    ...page('buddy/:id', '搭子详情', () => import('./ec-h5-buddy-detail/BuddyDetail.vue')),
    name: 'ec-h5-buddy-detail',
  },
  page('drive', '自驾游', () => import('./ec-h5-drive/Drive.vue')),
  page('drive/route/:id', '自驾线路', () => import('./ec-h5-drive-route/DriveRoute.vue')),
  page('drive/activity/:id', '自驾活动', () => import('./ec-h5-drive-activity/DriveActivity.vue')),
  page('drive/share-publish', '发布美图攻略', () => import('./ec-h5-drive-share-publish/SharePublish.vue')),
  page(
    'drive/buddy-publish',
    '发起自驾搭子',
    () => import('./ec-h5-drive-buddy-publish/DriveBuddyPublish.vue'),
  ),
  page('drive/my-signups', '我的自驾报名', () => import('./ec-h5-drive-my-signups/MySignups.vue')),
  page('merchant-apply', '商家入驻', () => import('./ec-h5-merchant-apply/MerchantApply.vue')),
  page('platform-rule', '平台运营规则', () => import('./ec-h5-platform-rule/PlatformRule.vue')),
  page('platform-company', '公司介绍与资质', () => import('./ec-h5-platform-company/PlatformCompany.vue')),
  page('nearby-merchant', '周边商家', () => import('./ec-h5-nearby-merchant/NearbyMerchant.vue')),
  {
    ...page(
      'nearby-merchant/:id',
      '商家详情',
      () => import('./ec-h5-nearby-merchant-detail/NearbyMerchantDetail.vue'),
    ),
    name: 'ec-h5-nearby-merchant-detail',
  },
  page('trip', '行程规划', () => import('./ec-h5-trip/TripPlan.vue')),
]
