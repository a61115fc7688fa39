import { accountArea } from './accounts/accounts'
import { manualArea } from './accounts/manuals'
import { staffArea } from './accounts/staff'
import { agencyArea } from './agencies/agencies'
import { annualPassArea } from './annualPasses/annualPasses'
import { backgroundArea } from './backgrounds/backgrounds'
import { cardArea } from './cards/cards'
import { checkArea } from './checks/checks'
import { adminCenterArea } from './cloud/adminCenter'
import { comfortSumArea } from './cloud/comfortSums'
import { contractArea } from './cloud/contracts'
import { llmArea } from './cloud/llm'
import { upgradeArea } from './cloud/upgrades'
import type { Area } from './core/access'
import { fileArea } from './core/files'
import { sceneryArea } from './core/scenery'
import { deviceArea } from './devices/devices'
import { appearanceArea } from './ec/appearance/appearance'
import { appointmentArea } from './ec/appointments/appointments'
import { assistantArea } from './ec/assistant/assistant'
import { knowledgeArea } from './ec/assistant/knowledge'
import { bookingArea } from './ec/bookings/bookings'
import { buddyArea } from './ec/buddies/buddies'
import { comfortArea } from './ec/comfort/comfort'
import { costumeArea } from './ec/costumes/costumes'
import { couponArea } from './ec/coupons/coupons'
import { distributionArea } from './ec/distribution/distribution'
import { driveArea } from './ec/drive/drive'
import { driveAdminArea } from './ec/drive/driveAdmin'
import { driveShareArea } from './ec/drive/driveShares'
import { facilityArea } from './ec/facilities/facilities'
import { guideArea } from './ec/guide/guide'
import { guideRouteArea } from './ec/guide/routes'
import { backOfficeArea } from './ec/merchants/backOffice'
import { applicationArea } from './ec/merchants/applications'
import { grantArea } from './ec/merchants/grants'
import { merchantAdminArea } from './ec/merchants/merchantAdmin'
import { merchantArea } from './ec/merchants/merchants'
import { settlementArea } from './ec/merchants/settlements'
import { nearbyArea } from './ec/nearby/nearby'
import { nearbyStoreArea } from './ec/nearby/stores'
import { orderAdminArea } from './ec/orders/orderAdmin'
import { shopOrderArea } from './ec/orders/orders'
import { shopOrderListener } from './ec/orders/returns'
import { shippingArea } from './ec/orders/shipping'
import { platformOverviewArea } from './ec/platform/overview'
import { packageArea } from './ec/platform/packages'
import { commerceTenantArea } from './ec/platform/tenants'
import { platformInfoArea } from './ec/platformInfo/platformInfo'
import { pictureArea } from './ec/pictures'
import { productAdminArea } from './ec/products/productAdmin'
import { productReviewArea } from './ec/products/productReviews'
import { productArea } from './ec/products/products'
import { ticketBridgeArea } from './ec/tickets/bridge'
import { ticketShopArea } from './ec/tickets/tickets'
import { tripArea } from './ec/trips/trips'
import { checkinArea } from './ec/visitors/checkins'
import { visitedItemArea } from './ec/visitors/visitedItems'
import { profileArea } from './ec/visitors/profiles'
import { suggestionArea } from './ec/visitors/suggestions'
import { visitorArea } from './ec/visitors/visitors'
import { tourGuideArea } from './ec/tourGuides/tourGuides'
import { memberAccountArea } from './memberAccounts/memberAccounts'
import { offlineTicketArea } from './offlineTickets/offlineTickets'
import type { OrderListener } from './orders/orderEvents'
import { orderArea } from './orders/orders'
import { simulatedSalesListener } from './orders/ticketSales'
import { otaArea } from './otaChannels/otaChannels'
import { paymentArea } from './payments/payments'
import { refundArea } from './refunds/refunds'
import { repairArea } from './repairs/repairs'
import { reportArea } from './reports/reports'
import { roleArea } from './roles/roles'
import { rotaArea } from './rota/rota'
import { saleModeArea } from './saleModes/saleModes'
import { scenicArea } from './scenic/scenic'
import { sentimentArea } from './sentiment/sentiment'
import { shiftArea } from './shifts/shifts'
import { releaseArea } from './stock/release'
import { stockArea } from './stock/stock'
import { stockAlertArea } from './stock/stockAlerts'
import { teamBookingArea } from './teamBookings/teamBookings'
import { registryArea } from './tenants/registry'
import { subscriptionArea } from './tenants/subscriptions'
import { onboardingArea } from './tenants/onboarding'
import { tenantArea } from './tenants/tenants'
import { ticketArea } from './tickets/tickets'
import { travellerArea } from './travellers/travellers'
import { weatherArea } from './weather/weather'

/** All calls of the service. Each subject has a folder and a file of its name. */
export const areas: Area[] = [
  adminCenterArea,
  accountArea,
  staffArea,
  manualArea,
  agencyArea,
  annualPassArea,
  backgroundArea,
  cardArea,
  checkArea,
  comfortSumArea,
  contractArea,
  llmArea,
  upgradeArea,
  fileArea,
  sceneryArea,
  deviceArea,
  appearanceArea,
  appointmentArea,
  assistantArea,
  knowledgeArea,
  bookingArea,
  buddyArea,
  comfortArea,
  costumeArea,
  couponArea,
  distributionArea,
  driveArea,
  driveAdminArea,
  driveShareArea,
  facilityArea,
  guideArea,
  guideRouteArea,
  backOfficeArea,
  applicationArea,
  grantArea,
  merchantAdminArea,
  merchantArea,
  settlementArea,
  nearbyArea,
  nearbyStoreArea,
  shopOrderArea,
  orderAdminArea,
  shippingArea,
  paymentArea,
  pictureArea,
  packageArea,
  platformInfoArea,
  platformOverviewArea,
  commerceTenantArea,
  productArea,
  productAdminArea,
  productReviewArea,
  tourGuideArea,
  ticketBridgeArea,
  ticketShopArea,
  tripArea,
  checkinArea,
  profileArea,
  suggestionArea,
  visitedItemArea,
  visitorArea,
  memberAccountArea,
  offlineTicketArea,
  onboardingArea,
  orderArea,
  otaArea,
  refundArea,
  repairArea,
  reportArea,
  roleArea,
  rotaArea,
  saleModeArea,
  scenicArea,
  sentimentArea,
  shiftArea,
  releaseArea,
  stockArea,
  stockAlertArea,
  teamBookingArea,
  registryArea,
  subscriptionArea,
  tenantArea,
  ticketArea,
  travellerArea,
  weatherArea,
]

/** Notified when ticket orders are paid, refunded, exchanged or cancelled. */
export const orderListeners: OrderListener[] = [shopOrderListener, simulatedSalesListener]
