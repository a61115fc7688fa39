/*
 * Declares the visitor's booking pages as a list of routes, each with a path, a title and a loader
 * for its component. The loaders are functions around `import()`, so a page's code is fetched when
 * its loader runs, not when this list is read.
 */
import { pagesOf } from '@/core/routes'

/**
 * Binds the client's name once. The paths below are relative to it: `tour-guide` opens at
 * `/ec/h5/tour-guide`.
 */
const page = pagesOf('ec-h5')

export const visitorRoutes = [
  page('facility', '周边服务', () => import('./ec-h5-facility/Facility.vue')),
  page('guide', '景区导览', () => import('./ec-h5-guide/Guide.vue')),
  page('tour-guide', '导游预约', () => import('./ec-h5-tour-guide/TourGuide.vue')),
  page('ticket', '门票预约', () => import('./ec-h5-ticket/Ticket.vue')),
  page('ticket/book/:productId', '选择出行人', () => import('./ec-h5-ticket-book/TicketBook.vue')),
  page('show', '演出预约', () => import('./ec-h5-show/Show.vue')),
  page('transit', '交通预约', () => import('./ec-h5-transit/Transit.vue')),
  page('my-bookings', '我的预约', () => import('./ec-h5-my-bookings/MyBookings.vue')),
  page('hanfu', '汉服租赁', () => import('./ec-h5-hanfu/Hanfu.vue')),
  page('appointment', '项目预约', () => import('./ec-h5-appointment/Appointment.vue')),
  page('member-card', '我的会员卡', () => import('./ec-h5-member-card/MemberCard.vue')),
  page('annual-pass', '我的年卡', () => import('./ec-h5-annual-pass/AnnualPass.vue')),
  page('visitor', '常用出行人', () => import('./ec-h5-visitor/Visitor.vue')),
]
