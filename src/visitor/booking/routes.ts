import { page } from '@/core/routes'

export const visitorRoutes = [
  page('facility', 'ec-h5-facility', '周边服务', () => import('./ec-h5-facility/Facility.vue')),
  page('guide', 'ec-h5-guide', '景区导览', () => import('./ec-h5-guide/Guide.vue')),
  page('tour-guide', 'ec-h5-tour-guide', '导游预约', () => import('./ec-h5-tour-guide/TourGuide.vue')),
  page('ticket', 'ec-h5-ticket', '门票预约', () => import('./ec-h5-ticket/Ticket.vue')),
  page(
    'ticket/book/:productId',
    'ec-h5-ticket-book',
    '选择出行人',
    () => import('./ec-h5-ticket-book/TicketBook.vue'),
  ),
  page('show', 'ec-h5-show', '演出预约', () => import('./ec-h5-show/Show.vue')),
  page('transit', 'ec-h5-transit', '交通预约', () => import('./ec-h5-transit/Transit.vue')),
  page('my-bookings', 'ec-h5-my-bookings', '我的预约', () => import('./ec-h5-my-bookings/MyBookings.vue')),
  page('hanfu', 'ec-h5-hanfu', '汉服租赁', () => import('./ec-h5-hanfu/Hanfu.vue')),
  page('appointment', 'ec-h5-appointment', '项目预约', () => import('./ec-h5-appointment/Appointment.vue')),
  page('member-card', 'ec-h5-member-card', '我的会员卡', () => import('./ec-h5-member-card/MemberCard.vue')),
  page('annual-pass', 'ec-h5-annual-pass', '我的年卡', () => import('./ec-h5-annual-pass/AnnualPass.vue')),
  page('visitor', 'ec-h5-visitor', '常用出行人', () => import('./ec-h5-visitor/Visitor.vue')),
]
