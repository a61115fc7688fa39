/*
 * What the kiosk fetches once its first page stands, in one go. It stays open for weeks, and a new version
 * takes the files of its own away.
 */
export { default as FaultDialog } from '../agent/FaultDialog.vue'
export { default as AccountDialog } from './AccountDialog.vue'
export { default as MediaDialog } from './MediaDialog.vue'
export { default as Pickup } from './Pickup.vue'
export { default as Purchase } from './Purchase.vue'
