import { page } from '@/core/routes'

export const visitorRoutes = [
  page('ai', 'ec-h5-ai', 'AI 讲解', () => import('./ec-h5-ai/AiAssistant.vue')),
  page('suggestion', 'ec-h5-suggestion', '投诉与建议', () => import('./ec-h5-suggestion/Suggestion.vue')),
  page('buddy', 'ec-h5-buddy', '周边搭子', () => import('./ec-h5-buddy/Buddy.vue')),
  page(
    'buddy-publish',
    'ec-h5-buddy-publish',
    '发布搭子',
    () => import('./ec-h5-buddy-publish/BuddyPublish.vue'),
  ),
  page('buddy-mine', 'ec-h5-buddy-mine', '我的搭子', () => import('./ec-h5-buddy-mine/BuddyMine.vue')),
  page('buddy/:id', 'ec-h5-buddy-detail', '搭子详情', () => import('./ec-h5-buddy-detail/BuddyDetail.vue')),
  page('drive', 'ec-h5-drive', '自驾游', () => import('./ec-h5-drive/Drive.vue')),
  page(
    'drive/route/:id',
    'ec-h5-drive-route',
    '自驾线路',
    () => import('./ec-h5-drive-route/DriveRoute.vue'),
  ),
  page(
    'drive/activity/:id',
    'ec-h5-drive-activity',
    '自驾活动',
    () => import('./ec-h5-drive-activity/DriveActivity.vue'),
  ),
  page(
    'drive/share-publish',
    'ec-h5-drive-share-publish',
    '发布美图攻略',
    () => import('./ec-h5-drive-share-publish/SharePublish.vue'),
  ),
  page(
    'drive/buddy-publish',
    'ec-h5-drive-buddy-publish',
    '发起自驾搭子',
    () => import('./ec-h5-drive-buddy-publish/DriveBuddyPublish.vue'),
  ),
  page(
    'drive/my-signups',
    'ec-h5-drive-my-signups',
    '我的自驾报名',
    () => import('./ec-h5-drive-my-signups/MySignups.vue'),
  ),
  page(
    'merchant-apply',
    'ec-h5-merchant-apply',
    '商家入驻',
    () => import('./ec-h5-merchant-apply/MerchantApply.vue'),
  ),
  page(
    'platform-rule',
    'ec-h5-platform-rule',
    '平台运营规则',
    () => import('./ec-h5-platform-rule/PlatformRule.vue'),
  ),
  page(
    'platform-company',
    'ec-h5-platform-company',
    '公司介绍与资质',
    () => import('./ec-h5-platform-company/PlatformCompany.vue'),
  ),
  page(
    'nearby-merchant',
    'ec-h5-nearby-merchant',
    '周边商家',
    () => import('./ec-h5-nearby-merchant/NearbyMerchant.vue'),
  ),
  page(
    'nearby-merchant/:id',
    'ec-h5-nearby-merchant-detail',
    '商家详情',
    () => import('./ec-h5-nearby-merchant-detail/NearbyMerchantDetail.vue'),
  ),
  page('trip', 'ec-h5-trip', '行程规划', () => import('./ec-h5-trip/TripPlan.vue')),
]
